import communityLetters from '@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps/MaterialCommunityIcons.json';
import ionLetters from '@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps/Ionicons.json';
import materialLetters from '@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps/MaterialIcons.json';

/** The letter behind each icon. What the package itself draws would cost every start a tenth. */
export const letters = {
  MaterialIcons: materialLetters,
  MaterialCommunityIcons: communityLetters,
  Ionicons: ionLetters,
};

export type IconFamily = keyof typeof letters;
export type MaterialIcon = keyof typeof materialLetters;

/** The service may know more icons than this version has. */
export const isMaterialIcon = (name: string): name is MaterialIcon =>
  Object.hasOwn(materialLetters, name);

/** The files of the fonts, which bear the names of the families. */
export const iconFonts: Record<IconFamily, number> = {
  MaterialIcons: require('@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/MaterialIcons.ttf'),
  MaterialCommunityIcons: require('@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/MaterialCommunityIcons.ttf'),
  Ionicons: require('@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/Ionicons.ttf'),
};
