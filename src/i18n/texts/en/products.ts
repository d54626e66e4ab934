export const products = {
  categoryList: 'Categories',
  productList: 'Products',
  productDetail: 'Product details',
  descriptions: 'Description',
  tutorials: 'Tutorial',
  registration: 'Registration',
  headerTitle: 'Products',
  headerSubtitle: 'Choose a category to see its products.',
  searchCategories: 'Search categories',
  searchProducts: 'Search products',
  categoriesCount: '%{count} categories',
  categoriesCountOne: '1 category',
  productsCount: '%{count} products',
  productsCountOne: '1 product',
  noCategoriesTitle: 'No categories yet',
  noCategoriesHint: "Categories will appear once they're available.",
  noProductsTitle: 'No products found',
  noProductsHint: 'Try a different search term.',
  noResultsTitle: 'No matches',
  noResultsHint: 'Adjust your search to see more results.',
  viewProducts: 'View products',
  addDevice: 'Add device',
  setupSteps: 'Setup steps',
  stepBlinkTitle: 'Power on the device',
  stepConnectTitle: 'Connect to device Wi-Fi',
  stepCredentialsTitle: 'Enter Wi-Fi credentials',
  stepValidateTitle: 'Verify Wi-Fi',
  stepRegisterTitle: 'Register the device',
  registrationProgressTitle: 'Registering your device',
  registrationProgressHint: 'Keep the app open until we finish pairing.',
  registrationSuccessTitle: 'Device registered',
  registrationSuccessHint: 'Please update the device to the latest version.',
  registeredInRoom: 'The device is in “%{room}” now.',
  registeredInHome: 'You find it on the home screen.',
  registrationFailTitle: 'Something went wrong',
  tryAgain: 'Try again',
  goToHome: 'Go to home',
  registrationDeleting: 'Canceling ...',
  registrationUnsuccessful: 'Unsuccessful!!',
  registrationDuplicate: 'The device is already registered!',
  registrationNonSmart: 'The device is non smart! please contact support service.',
  registrationExpired: 'The device service is expired!',
  registrationUnauthorized: 'Unauthorized Device!!',
  otherHomeTitle: 'This device belongs to another home',
  openItsHome: 'Switch to its home',
  registrationFamilyRequired: 'Select and load a home before registering this device.',
  provisioningPaused:
    'Pairing is paused. Keep the app open and restore the required connection to continue.',
  provisioningConnectionTimeout:
    'The device could not be reached. Connect to its Wi-Fi network and try again.',
  provisioningCredentialsFailed:
    'The device did not accept the Wi-Fi information. Check the connection and try again.',
  provisioningInvalidResponse:
    'The device or server returned an invalid response. Please try again.',
  provisioningRestartingTitle: 'Restarting device',
  provisioningRestartingHint:
    'Wait while the device restarts and reconnects to your Wi-Fi network.',
  provisioningConfirming: 'The registration was created. Waiting for the device to come online.',
  provisioningRecovering:
    'The device did not come online. Safely cancelling the incomplete registration.',
  provisioningRegistrationTimeout:
    'The registration service did not respond in time. Please try again.',
  provisioningConfirmationTimeout:
    'The device was registered but did not come online in time. The incomplete registration was cancelled.',
  provisioningCleanupFailed:
    'The device did not come online and the incomplete registration could not be cancelled. Return home and check the device list before trying again.',
  PlaceNearRouter: 'Place the device in the Wi-Fi range and close to the modem.',
  connectPhoneToAp:
    'Connect your mobile phone Wi-Fi to the below SSID and return to the application.',
  goToWifiSetupPage: 'Go to Wi-Fi setup',
  wifiSettings: 'Open the Wi-Fi Settings',
  enterWiFiCredentials: 'Enter the name and password of your Wi-Fi network.',
  notSupported: 'This device is available in the latest version of the application.',
  blinkingAndAccept: 'The device is ready for pairing',
  nearbyNetworks: 'Nearby networks',
  scanningNetworks: 'Scanning for networks...',
  noNetworksFound: 'No networks found. Move the device closer to the modem and scan again.',
  selectNetworkPrompt: 'Select a network',
  noNetworksShort: 'No networks found',
  rescan: 'Scan again',
  hiddenNetworkManual: 'Hidden network? Enter it manually',
  chooseFromList: 'Choose from nearby networks',
  validationTestingTitle: 'Checking Wi-Fi connection',
  validationTestingHint:
    'Stay connected to the device Wi-Fi while we verify the credentials. This can take up to a minute.',
  validationSuccessTitle: 'Wi-Fi connected',
  validationSuccessHint:
    'The device is restarting. Reconnect your phone to your normal Wi-Fi network.',
  validationFailTitle: 'Wi-Fi connection failed',
  validationFailHint:
    'The device could not connect with those credentials. Check the Wi-Fi name and password and try again.',
  wifiNameReason:
    'If your phone asks for your location, it is for the name of your Wi-Fi: the app fills it in for you later.',
  wifiNameRefused:
    'Without the location permission your phone does not tell the app the name of your Wi-Fi. You can choose or type it later.',
  connectionWait:
    'The app looks for the device for three minutes. It goes on by itself, a few seconds after your phone has joined this network. If the phone warns that the network has no internet, stay on it.',
  connectionOnlyWifi:
    'Keep mobile data and VPN off until the last step. While one of them is on, your phone may not find the device.',
  connectionAdvice:
    'Check that the device is still ready for pairing, that the phone is on the network above, and that mobile data and VPN are off.',
  connectionPausedAdvice:
    "Connect your phone to the device's Wi-Fi again: the app then goes on by itself.",
  validationAdvice: 'If it does not work, you can enter the name and the password again.',
  restartingAdvice: 'This takes a few seconds. Connect your phone to your own Wi-Fi again.',
  registeringAdvice:
    'This usually takes less than a minute, and three at most. Your phone has to be back on your own Wi-Fi. If it does not work, you can try again.',
  confirmingAdvice:
    'This takes less than a minute. If the device does not come online, its registration is cancelled and you can try again.',
  recoveringAdvice: 'This takes half a minute at most. Then you can try again.',
  offlineAdvice:
    'Your phone has no internet. Connect it to your own Wi-Fi again, or switch mobile data on: the app then goes on by itself.',
  supportAdvice: 'Please contact support. You will find how under Account.',
  forbiddenAdvice: 'Only those who may change this home can add devices to it. Ask its owner.',
  duplicateAdvice:
    'It belongs to a home already, perhaps to this one. Remove it there first, then add it again.',
  blankInWifiName:
    'There is a blank at the beginning or the end of this name. Remove it unless your Wi-Fi has one.',
  wifiNotSeen:
    'The device does not see this Wi-Fi, perhaps because it uses 5 GHz. Choose another one from the list, or go on if it is a hidden network.',
  deviceNotOnWifi:
    'The device did not appear on the Wi-Fi that it was given. Its name or password may have been mistyped, or it uses 5 GHz, which many devices do not see.',
  deviceNotOnWifiAdvice:
    'Make the device ready for pairing again if it no longer is, and enter the Wi-Fi again.',
  deviceNotYetOnWifi:
    'The device has not appeared on your Wi-Fi yet. If the name or the password may have been mistyped, enter them again.',
  enterWifiAgain: 'Enter the Wi-Fi again',
  registrationTimeoutAdvice:
    'Perhaps the device could not join your Wi-Fi. If the next try fails as well, go back, start over, and check the name and the password of your Wi-Fi.',
  confirmationTimeoutAdvice: 'Bring the device closer to the modem and try again.',
} as const;
