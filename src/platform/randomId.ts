/** A random UUID of version 4. In a browser it needs https or localhost. */
export { randomUUID } from 'expo-crypto';
