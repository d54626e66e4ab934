import { expect, test } from 'vitest';
import { formOfExpo, formOfSpec } from './nativeForms.ts';

test('an older module of Expo lists what it and its objects offer', () => {
  const code = `
    private const val NAME = "ExpoSound"
    override fun definition() = ModuleDefinition {
      Name(NAME)
      Class(Player::class) {
        Constructor { source: String -> Player("\${source}") }
        Property("volume") { player -> player.volume }
        AsyncFunction("seekTo") { player: Player, _: Double -> }
      }
      Constant("folder") { "sounds" }
      AsyncFunction<String?>("record") Coroutine { -> }
      Function("stop") { }
    }
    fun other() { Function("none") }`;
  const player = new Map([
    ['volume', 'value'],
    ['seekTo', 'promise'],
  ]);
  const members = new Map([
    ['folder', 'value'],
    ['record', 'promise'],
    ['stop', 'call'],
  ]);
  expect(formOfExpo(code)).toEqual([
    ['ExpoSound', { members, classes: new Map([['Player', player]]) }],
  ]);
});

test('a newer one marks it', () => {
  const code = `
    @ExpoModule("ExpoDice")
    class DiceModule : Module() {
      private fun shake() {}
      @JS
      suspend fun rollAsync(): Int = 4
      @JS @Constant
      val sides: Int get() = 6
    }`;
  const members = new Map([
    ['rollAsync', 'promise'],
    ['sides', 'value'],
  ]);
  expect(formOfExpo(code)).toEqual([['ExpoDice', { members, classes: new Map() }]]);
});

test("a module of React Native has its declaration's members, and not their parameters", () => {
  const code = `
    export interface Spec extends TurboModule {
      readonly getConstants: () => { height: number };
      // Height: see above
      setStyle(style: string, done: (problem?: string) => void): void;
      +isDark?: (area: { x: number }) => Promise<boolean>;
    }
    export default TurboModuleRegistry.getEnforcing<Spec>('Bar');`;
  const members = new Map([
    ['getConstants', 'call'],
    ['setStyle', 'call'],
    ['isDark', 'promise'],
  ]);
  expect(formOfSpec(code)).toEqual([['Bar', { members, classes: new Map() }]]);
});
