/** A view as React Native hands it to Android: never changed, only replaced. */
export interface View {
  name: string;
  props: Readonly<Record<string, unknown>>;
  /** React Native wants it back with every event. */
  handle: unknown;
  children: View[];
}

type Props = View['props'] | null;
type Measured = (...box: number[]) => void;

const EVERY_VIEW = { x: 0, y: 0, width: 360, height: 740 };

/** Takes what React Native draws, and touches it as a screen reader does. It lays nothing out. */
export function createScreen(onView: (name: string) => void) {
  /** Android may make the screen anew: for a moment two of them are drawn. */
  const roots = new Map<number, View[]>();
  let send = (_handle: unknown, _event: string, _payload: object) => {};
  const { width, height } = EVERY_VIEW;
  /** What people see: the newest screen. */
  const everyDrawn = () => everyView(roots.get(Math.max(...roots.keys())) ?? []);

  return {
    labels: () => everyDrawn().flatMap((view) => labelOf(view) ?? []),
    /** The uppermost one. */
    find: (label: string) => everyDrawn().findLast((view) => labelOf(view) === label),
    /** A button without a label is called by the words that stand in it. */
    findButton: (label: string) =>
      everyDrawn().findLast(
        (view) =>
          view.props.onClick &&
          (labelOf(view) ? [view] : everyView([view])).some((named) => labelOf(named) === label),
      ),
    findRole: (role: string) => everyDrawn().findLast(({ props }) => props.role === role),
    /** Finds a field by what it is for, as a password manager does. */
    findField: (content: string) =>
      everyDrawn().findLast(({ props }) => props.autoComplete === content),
    findImage: (file: string) =>
      everyDrawn().findLast(({ props }) => JSON.stringify(props.source ?? '').includes(file)),
    /** The view of this name that lies closest around another one. */
    findAround: (view: View, name: string) =>
      everyDrawn().findLast(
        (other) =>
          other.name === name && everyView([other]).some(({ handle }) => handle === view.handle),
      ),
    parentOf: (view: View) =>
      everyDrawn().find(({ children }) => children.some(({ handle }) => handle === view.handle))
        ?.handle,
    press: (view: View) => send(view.handle, 'topClick', {}),
    type: (view: View, text: string) => send(view.handle, 'topChange', { text, eventCount: 1 }),
    /** Anything else that the native half of a view says. */
    tell: (view: View, event: string, payload: object) => send(view.handle, event, payload),

    /** What React Native's renderer knows as `nativeFabricUIManager`. */
    manager: {
      registerEventHandler: (handler: typeof send) => (send = handler),
      createNode(_tag: number, name: string, _root: number, props: Props, handle: unknown): View {
        onView(name);
        if (props?.onLayout) {
          setTimeout(() => send(handle, 'topLayout', { layout: EVERY_VIEW }));
        }
        return { name, props: { ...props }, handle, children: [] };
      },
      cloneNode: (view: View) => ({ ...view, children: [...view.children] }),
      cloneNodeWithNewChildren: (view: View) => ({ ...view, children: [] }),
      cloneNodeWithNewProps: (view: View, changed: Props) => ({
        ...view,
        props: { ...view.props, ...changed },
        children: [...view.children],
      }),
      cloneNodeWithNewChildrenAndProps: (view: View, changed: Props) => ({
        ...view,
        props: { ...view.props, ...changed },
        children: [],
      }),
      appendChild: (parent: View, child: View) => void parent.children.push(child),
      createChildSet: () => [],
      appendChildToSet: (views: View[], view: View) => void views.push(view),
      completeRoot: (root: number, views: View[]) => void roots.set(root, views),
      measure: (_view: View, done: Measured) => done(0, 0, width, height, 0, 0),
      measureInWindow: (_view: View, done: Measured) => done(0, 0, width, height),
      dispatchCommand() {},
      sendAccessibilityEvent() {},
      setIsJSResponder() {},
      setNativeProps() {},
      unstable_getCurrentEventPriority: () => 0,
    },
  };
}

const everyView = (views: readonly View[]): View[] =>
  views.flatMap((view) => [view, ...everyView(view.children)]);

function labelOf(view: View): string | undefined {
  const { accessibilityLabel } = view.props;
  if (typeof accessibilityLabel === 'string') return accessibilityLabel;
  // Persian texts begin with a mark of their direction.
  return view.name === 'RCTText' ? textOf(view).replace(/^\u200F/, '') : undefined;
}

const textOf = ({ props, children }: View): string =>
  typeof props.text === 'string' ? props.text : children.map(textOf).join('');
