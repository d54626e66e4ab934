export interface Answer {
  status: number;
  headers?: Readonly<Record<string, string>>;
  /** Bytes are sent as they are, undefined is an empty body, everything else becomes JSON. */
  body: unknown;
}

/** An answer other than 200. Thrown by whoever finds the reason. */
export class Refusal extends Error {
  readonly answer: Answer;

  constructor(status: number, body: object, headers: Answer['headers'] = {}) {
    super(`Refused with ${status}`);
    this.answer = { status, body, headers };
  }
}

/** Cuts the connection without an answer. */
export class HangUp extends Error {}

// The texts are shown to people as they are.
export const invalid = (error: string) => new Refusal(400, { error });
export const forbidden = (error = 'You may not do this in this home.') =>
  new Refusal(403, { error });
export const missing = (error = 'This no longer exists.') => new Refusal(404, { error });
export const signedOut = () =>
  new Refusal(401, { error: 'Please sign in again.' }, { 'WWW-Authenticate': 'Token' });
