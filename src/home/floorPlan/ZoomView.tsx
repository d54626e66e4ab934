import {
  createContext,
  useContext,
  useImperativeHandle,
  useRef,
  type ComponentRef,
  type ReactNode,
  type Ref,
} from 'react';
import { StyleSheet, View } from 'react-native';
import {
  GestureDetector,
  usePanGesture,
  usePinchGesture,
  useSimultaneousGestures,
} from 'react-native-gesture-handler';
import Animated, {
  makeMutable,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { ltrLayout } from '../../i18n/direction';
import { swallowClick } from '../../ui/accessibility/swallowClick';
import { type Camera, type CameraLimits, placeCamera, type Size, zoomCamera } from './camera';
import { useWheel } from './useWheel';

export interface ZoomViewHandle {
  zoomTo: (zoom: number) => Promise<void>;
  /** 0, 0 is where the view began: the content in its middle. */
  moveTo: (x: number, y: number) => Promise<void>;
}

interface Props {
  ref?: Ref<ZoomViewHandle>;
  minZoom: number;
  maxZoom: number;
  initialZoom: number;
  content: Size;
  /** Height at the lower end where something lies over the content: it can be drawn out of there. */
  covered?: number;
  children: ReactNode;
}

const CameraContext = createContext<SharedValue<Camera>>(makeMutable({ zoom: 1, x: 0, y: 0 }));

/** What stands on the content shrinks with it only down to this part of its size. */
const SMALLEST = 0.8;

/** Keeps a thing in the view readable, and large enough for a thumb, when the content is small. */
export function Legible({ children }: { children: ReactNode }) {
  const camera = useContext(CameraContext);
  const enlarged = useAnimatedStyle(() => ({
    transform: [{ scale: Math.max(1, SMALLEST / camera.get().zoom) }],
  }));
  return <Animated.View style={enlarged}>{children}</Animated.View>;
}

/** Content that is dragged with one finger and enlarged with two, or with a mouse. */
export function ZoomView({
  ref,
  minZoom,
  maxZoom,
  initialZoom,
  content,
  covered = 0,
  children,
}: Props) {
  const area = useRef<ComponentRef<typeof View>>(null);
  const camera = useSharedValue<Camera>({ zoom: initialZoom, x: 0, y: 0 });
  const start = useSharedValue<Camera>({ zoom: initialZoom, x: 0, y: 0 });
  const view = useSharedValue<Size>({ width: 0, height: 0 });

  function visible(): Size {
    'worklet';
    const { width, height } = view.get();
    return { width, height: Math.max(0, height - covered) };
  }
  function limits(): CameraLimits {
    'worklet';
    return { content, view: visible(), minZoom, maxZoom };
  }
  function begin(): void {
    'worklet';
    start.set(camera.get());
  }
  /** The point counts from the left top corner. */
  function zoomFrom(from: Camera, factor: number, x: number, y: number): void {
    'worklet';
    const { width, height } = visible();
    camera.set(zoomCamera(from, factor, { x: x - width / 2, y: y - height / 2 }, limits()));
  }

  const pan = usePanGesture({
    minDistance: 8,
    maxPointers: 1,
    onActivate: begin,
    onUpdate: ({ translationX, translationY }) => {
      'worklet';
      const { zoom, x, y } = start.get();
      camera.set(placeCamera({ zoom, x: x + translationX, y: y + translationY }, limits()));
    },
    onDeactivate: () => {
      'worklet';
      scheduleOnRN(swallowClick);
    },
  });
  const pinch = usePinchGesture({
    onActivate: begin,
    onUpdate: ({ scale, focalX, focalY }) => {
      'worklet';
      zoomFrom(start.get(), scale, focalX, focalY);
    },
  });
  useWheel(area, ({ factor, x, y }) => zoomFrom(camera.get(), factor, x, y));

  useImperativeHandle(ref, () => {
    const go = (target: Partial<Camera>) =>
      new Promise<void>((resolve) => {
        const done = () => resolve();
        const goal = placeCamera({ ...camera.get(), ...target }, limits());
        camera.set(withTiming(goal, undefined, () => scheduleOnRN(done)));
      });
    return { zoomTo: (zoom) => go({ zoom }), moveTo: (x, y) => go({ x, y }) };
  });

  const placed = useAnimatedStyle(() => {
    const { zoom, x, y } = camera.get();
    return { transform: [{ translateX: x }, { translateY: y }, { scale: zoom }] };
  });
  return (
    <GestureDetector gesture={useSimultaneousGestures(pan, pinch)}>
      <View
        ref={area}
        onLayout={({ nativeEvent: { layout } }) =>
          view.set({ width: layout.width, height: layout.height })
        }
        style={[styles.area, { paddingBottom: covered }]}
      >
        <CameraContext value={camera}>
          <Animated.View style={[styles.content, content, placed]}>{children}</Animated.View>
        </CameraContext>
      </View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  area: {
    ...ltrLayout,
    flex: 1,
    width: '100%',
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  content: { flexShrink: 0 },
});
