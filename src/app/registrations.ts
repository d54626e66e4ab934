/*
 * What registers itself with a lower floor. A phone runs a module only when something of it is first
 * used; these must have run before the first reply and the first report.
 */
import '../devices/firmware/firmwarePolicy';
import '../devices/host/mergeRules';
import '../ui/dialogs/flash';
