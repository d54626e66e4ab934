export const requestState = {
  loadingTitle: 'Loading',
  loadingMessage: 'Getting the latest information…',
  errorTitle: 'Couldn’t load this page',
  errorMessage: 'Check your connection and try again.',
  invalidMessage: 'The server returned an invalid response. Please try again.',
  emptyTitle: 'Nothing here yet',
  emptyMessage: 'There is no information to show.',
  permissionTitle: 'Access unavailable',
  permissionMessage: 'You don’t have permission to view this information.',
  refreshFailed: 'Couldn’t refresh. The current information is still shown.',
  countriesEmpty: 'No supported countries are available right now.',
  zonesEmpty: 'No zones are available right now.',
  sceneDevicesEmpty: 'This home has no devices to use in a scene.',
  reorderFailed: 'The new order could not be saved. The previous order was restored.',
  outdatedTitle: 'There is a new version',
  outdatedMessage: 'This page is older than it. Load the page anew to go on.',
  reloadPage: 'Load the page anew',
  partTitle: 'This part could not be shown',
  partMessage: 'Everything else works as usual.',
} as const;

export const publicWords = {
  online: 'Online',
  offline: 'Offline',
  stepLabel: 'Step %{n} of %{total}',
  accept: 'Accept',
  cancel: 'Cancel',
  apply: 'Apply',
  clear: 'Clear',
  close: 'Close',
  confirm: 'Confirm',
  on: 'On',
  off: 'Off',
  save: 'Save',
  discard: 'Discard',
  keepEditing: 'Keep editing',
  back: 'Back',
  connected: 'Connected',
  connecting: 'Connecting…',
  warning: 'Warning',
  zone: 'Zone',
  channel: 'Channel',
  right: 'Right',
  left: 'Left',
  gang: 'Gang',
  relay: 'Relay',
  selectRelay: 'Select a relay',
  increase: 'Increase',
  decrease: 'Decrease',
  delete: 'Delete',
  tryAgain: 'Try again',
  continue: 'Continue',
} as const;

export const accessibility = {
  chooseOption: 'Choose an option',
  homeView: 'Home view',
  rooms: 'Zones',
  showPassword: 'Show password',
  hidePassword: 'Hide password',
  moreOptions: 'More options',
  play: 'Play',
  pause: 'Pause',
  openCategory: 'Open category %{name}',
  openProduct: 'Open product %{name}',
  clearSearch: 'Clear search',
} as const;

export const color = {
  hue: 'Color',
  shade: 'Purity and lightness',
  shadeValue: '%{saturation}% pure, %{value}% light',
  white: 'White',
  warmWhite: 'Warm white',
  red: 'Red',
  orange: 'Orange',
  yellow: 'Yellow',
  green: 'Green',
  turquoise: 'Turquoise',
  blue: 'Blue',
  purple: 'Purple',
  pink: 'Pink',
} as const;

export const number = {
  first: 'First',
  second: 'Second',
  third: 'Third',
  fourth: 'Fourth',
} as const;

export const moment = {
  day: 'Day',
  month: 'Month',
  year: 'Year',
} as const;

export const general = {
  farsi: 'Persian',
  english: 'English',
  selectLanguageHint: 'The app will restart to apply your selection.',
  languageChangeFailed: 'Could not apply the language change. Please try again.',
} as const;

export const app = {
  home: 'Home',
  scenes: 'Scenes',
  products: 'Products',
  cameras: 'Cameras',
  music: 'Music',
  account: 'Account',
  panelSettings: 'Panel settings',
  version: 'Version ',
  poweredBy: 'Powered By',
  lastOnline: 'Last online',
} as const;

export const chat = {
  messageText: 'Message',
} as const;

export const permission = {
  galleryAccessFailed: 'The app has no access to the gallery. Allow access to choose a picture.',
  cammeraAccessFailed: 'Camera access is required to take a picture.',
  cameraAccess: 'Camera access',
} as const;

export const error = {
  required: 'Filling this field is mandatory.',
  phoneNumberLength: 'The mobile phone number is 10 digits without the first zero.',
  phoneNumberType: 'The phone number may contain digits only.',
  phoneNumberValid: 'The phone number is not valid.',
  passwordLenght: 'The password must be at least 5 characters long.',
  passwordMatch: 'The passwords do not match.',
  phoneNumberOrPasswordIncorrect: 'The phone number or password is incorrect.',
  agreementRequired: 'Approval of the rules is required.',
  codeLenght: 'The validation code is a 6-digit number.',
  codeType: 'The validation code is a 6-digit English number.',
  codeIncorrect: 'The validation code is incorrect.',
  badRequest: 'An error has occurred.',
  gone: 'This no longer exists, or you no longer have access to it.',
  serverLoss: 'Communication was not established.',
  tooManyRequests: 'Too many attempts. Try again in a moment.',
  actionOn: '%{action} “%{name}”',
  notDone: 'Not done: %{what}',
  perhapsNotDone: 'Perhaps not done: %{what}',
  homeUnread: 'Nothing was saved, because the home could not be read. Try again in a moment.',
} as const;

export const intro = {
  next: 'Next',
  done: 'Done',
  previous: 'Previous',
  skip: 'Skip',
} as const;

export const form = {
  firstName: 'First Name',
  lastName: 'Last Name',
  email: 'Email',
  birthDate: 'Date of Birth',
  city: 'City',
  country: 'Country',
  phoneNumber: 'Phone Number',
  code: 'Code',
  password: 'Password',
  newPassword: 'New Password',
  zone: 'Zone',
  deviceName: 'Device Name',
  channelNumber: 'Channel Number',
  status: 'Status',
  familyName: 'Home Name',
  zoneName: 'Zone Name',
  wifiName: 'Wi-Fi Name',
  sceneName: 'Scene Name',
  automated: 'Automatic',
  date: 'Date',
  startDate: 'Start Date',
  repeat: 'Repeat',
  time: 'Time',
  currentPassword: 'Current Password',
  locX: 'Horizontal Position',
  locY: 'Vertical Position',
  width: 'Width',
  cameraName: 'Camera Name',
  cameraUrl: 'Stream Address',
} as const;

export const confirm = {
  deleteDeviceTitle: 'Delete Device',
  deleteDevice:
    'Are you sure you want to delete this device? \n All statuses created in the scenario for this device will be deleted.',
  leaveFamilyTitle: 'Leave Family',
  leaveFamily: 'Are you sure of leaving this family?',
  deleteFamilyTitle: 'Delete Family',
  deleteFamily:
    'Are you sure you want to delete this family? \n All devices and zones of this family will be deleted.',
  userLogout: 'Do you want to logout of your account?',
  userDelete:
    'Are you sure you want to delete your account? \nAll of your information will be deleted.',
  deleteSessionTitle: 'Delete Session',
  deleteSession: 'Are you sure to delete this session?',
  deleteZoneTilte: 'Delete Zone',
  deleteZone: 'Are you sure you want to delete this zone? \nDevices in this zone will be deleted.',
  deleteMemberTitle: 'Delete Member',
  deleteMember:
    'Are you sure you want to delete this member? \nThey will lose access to this home.',
  removeMemberTitle: 'Remove from family?',
  removeMember: "They'll lose access to all zones and devices in this family.",
  makeAdminTitle: 'Make admin?',
  makeAdmin: "They'll get full access to all zones and family settings.",
  removeAdminTitle: 'Remove admin?',
  removeAdmin: "They'll lose admin privileges and use per-zone permissions instead.",
  deleteSceneTitle: 'Delete Scene',
  deleteScene: 'Are you sure you want to delete this scene?',
  backAndSave: 'Do you want to save your changes before going back?',
  discardTitle: 'Discard changes?',
  discardBody: "You'll lose any unsaved changes.",
  saveInProgress: 'Saving is still in progress. Please wait for it to finish.',
  deleteCameraTitle: 'Delete Camera',
  deleteCamera: 'Are you sure you want to delete this camera?',
} as const;
