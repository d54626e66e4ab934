import { createSingleFlight } from '../../core/shapes/queue';

/** Lets one submission through at a time. */
export interface SubmissionGate<Result = void> {
  isActive: () => boolean;
  /** A call while a submission is under way gets that one's promise; its own task is dropped. */
  run: (task: () => Result | Promise<Result>) => Promise<Result>;
}

export function createSubmissionGate<Result = void>(): SubmissionGate<Result> {
  const flight = createSingleFlight<Result>();
  return {
    isActive: () => flight.pending() !== null,
    // In a later turn, so that the press that started it is drawn first and a task that throws at
    // once still ends as a rejected promise.
    run: (task) => flight.run(() => nextTurn().then(task)),
  };
}

const nextTurn = () => new Promise<void>((resolve) => setTimeout(resolve, 0));
