import { mergeDeviceRegistration, type RegistrationReport } from '../../core/model/merge';
import type { Registration } from '../../core/model/types';

/** How the live copy of a device takes news. Types whose state a plain merge would spoil have their own. */
export interface LiveRules {
  /** The home was loaded again. */
  takeListed: (held: Registration, listed: Registration) => Registration;
  takeReport: (held: Registration, report: RegistrationReport) => Registration;
  /** False when the widget asks for the state itself. */
  asksForState: boolean;
}

export const conventionalRules: LiveRules = {
  takeListed: (held, listed) => mergeDeviceRegistration(held, listed),
  takeReport: (held, report) => mergeDeviceRegistration(held, report, { fresh: true }),
  asksForState: true,
};
