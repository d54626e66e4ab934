/** What comes back: nothing or a value at once, a promise, or a value that is read. */
export type Kind = 'call' | 'promise' | 'value';
export type Members = ReadonlyMap<string, Kind>;

/** What JavaScript can ask of a native module, as its package declares it. */
export interface Form {
  members: Members;
  /** The members of the objects that the module makes, by their class. */
  classes: ReadonlyMap<string, Members>;
}

/** React Native's modules declare in JavaScript what their native half offers. */
export function formOfSpec(code: string): [name: string, form: Form][] {
  const [name] = firsts(code, /TurboModuleRegistry\s*\.get(?:Enforcing)?<Spec>\(\s*['"](\w+)/g);
  const [spec] = cut(code, /interface (Spec) extends TurboModule/).blocks;
  if (!name || !spec) return [];
  const members = [...withoutBrackets(spec.body).matchAll(/(\w+)\??:([^;,]*)/g)].map(
    ([, member = '', type = '']): [string, Kind] => [
      member,
      type.includes('Promise') ? 'promise' : 'call',
    ],
  );
  return [[name, { members: new Map(members), classes: new Map() }]];
}

/** Expo's modules declare it in Kotlin: the older ones in a list, the newer ones by annotations. */
export function formOfExpo(code: string): [name: string, form: Form][] {
  const [annotated] = firsts(code, /@ExpoModule\("(\w+)"/g);
  const [definition] = cut(code, /= (ModuleDefinition) \{/).blocks;
  const { blocks, rest } = cut(definition?.body ?? code, /\bClass(?:<[^(]*>)?\("?(\w+)/);
  const [listed = ''] = definition ? firsts(rest, /\bName\("?(\w+)/g) : [];
  const [constant] = listed ? firsts(code, new RegExp(`\\b${listed} = "(\\w+)"`, 'g')) : [];
  const name = annotated ?? constant ?? listed;
  if (!name) return [];
  const classes = new Map(blocks.map((block) => [block.name, membersIn(block.body)]));
  return [[name, { members: membersIn(rest), classes }]];
}

const LISTED = /\b(\w*Function|Property|Constant)(?:<[^(]*>)?\(\s*"(\w+)"/g;
const ANNOTATED = /@JS(?:\s+@\w+)*\s+(suspend fun|fun|va[lr]) (\w+)/g;

function membersIn(code: string): Members {
  const found = [...code.matchAll(LISTED), ...code.matchAll(ANNOTATED)];
  return new Map(found.map(([, declared = '', name = '']) => [name, kindOf(declared)]));
}

function kindOf(declared: string): Kind {
  if (/async|suspend/i.test(declared)) return 'promise';
  return /fun/i.test(declared) ? 'call' : 'value';
}

const firsts = (code: string, pattern: RegExp) =>
  [...code.matchAll(pattern)].map(([, first = '']) => first);

interface Block {
  name: string;
  body: string;
}

/** Takes out the blocks in braces that begin so. Their opening holds their name. */
function cut(code: string, opening: RegExp): { blocks: Block[]; rest: string } {
  const found = opening.exec(code);
  if (!found) return { blocks: [], rest: code };
  const start = code.indexOf('{', found.index) + 1;
  let end = start;
  for (let depth = 1; depth > 0 && end < code.length; end += 1) {
    if (code[end] === '{') depth += 1;
    if (code[end] === '}') depth -= 1;
  }
  const after = cut(code.slice(end), opening);
  return {
    blocks: [{ name: found[1] ?? '', body: code.slice(start, end - 1) }, ...after.blocks],
    rest: code.slice(0, found.index) + after.rest,
  };
}

/** Leaves of each member only its name. */
function withoutBrackets(code: string): string {
  const shorter = code.replace(/\/\/.*|\/\*[^]*?\*\/|\([^(){}]*\)|\{[^(){}]*\}/g, '');
  return shorter === code ? code : withoutBrackets(shorter);
}
