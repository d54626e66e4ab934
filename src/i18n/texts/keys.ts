import type { en } from './en';

type Leaves<Table, Path extends string = ''> = {
  [Name in keyof Table & (string | number)]: Table[Name] extends string
    ? `${Path}${Name}`
    : Table[Name] extends boolean
      ? never
      : Leaves<Table[Name], `${Path}${Name}.`>;
}[keyof Table & (string | number)];

type TextAt<Table, Key extends string> = Key extends `${infer Name}.${infer Rest}`
  ? TextAt<Member<Table, Name>, Rest>
  : Member<Table, Key>;

// The month names are numbers in the table and text in a key.
type Member<Table, Name extends string> = Name extends keyof Table
  ? Table[Name]
  : Name extends `${infer Month extends number}`
    ? Month extends keyof Table
      ? Table[Month]
      : never
    : never;

type ParameterNames<Text> = Text extends `${string}%{${infer Name}}${infer Rest}`
  ? Name | ParameterNames<Rest>
  : never;

/** Every key of the tables that leads to a text, such as "home.settings.feedback.intro". */
export type TextKey = Leaves<typeof en>;

/**
 * What the text of a key takes in place of its "%{name}" holes; never when it has none.
 * For a union of keys it asks for the parameters of all of them.
 */
export type TextParams<Key extends TextKey> = [ParameterNames<TextAt<typeof en, Key>>] extends [
  never,
]
  ? never
  : { readonly [Name in ParameterNames<TextAt<typeof en, Key>>]: string | number };

/** The form of a table in another language: the same keys, its own texts. */
export type Translated<Table> = {
  readonly [Name in keyof Table]: Table[Name] extends string
    ? string
    : Table[Name] extends boolean
      ? boolean
      : Translated<Table[Name]>;
};
