import { Image, type ImageProps, type ImageResizeMode } from 'react-native';
import { appConfig } from '../../core/config/appConfig';
import { resolveImageAddress } from './imageAddress';

export type AppImageSource = { uri?: string | null } | number | string | null;

export type ContentFit = 'cover' | 'contain' | 'fill' | 'none';

const RESIZE_MODES: Record<ContentFit, ImageResizeMode> = {
  cover: 'cover',
  contain: 'contain',
  fill: 'stretch',
  none: 'center',
};

export interface AppImageProps extends Omit<
  ImageProps,
  'source' | 'src' | 'resizeMode' | 'accessibilityLabel' | 'alt'
> {
  source?: AppImageSource;
  contentFit?: ContentFit;
  /** For a picture that says something which no text beside it does. */
  accessibilityLabel?: string;
}

export function imageSource(source: AppImageSource | undefined) {
  if (typeof source === 'string') return source ? { uri: source } : null;
  if (typeof source === 'number') return source;
  const uri = resolveImageAddress(source?.uri, appConfig.serverHttpBaseUrl);
  return uri === null ? null : { uri };
}

export function AppImage({
  source,
  contentFit = 'cover',
  accessibilityLabel,
  ...rest
}: AppImageProps) {
  const shown = imageSource(source);
  if (shown === null) return null;
  return (
    <Image
      {...rest}
      source={shown}
      resizeMode={RESIZE_MODES[contentFit]}
      role={accessibilityLabel ? 'img' : undefined}
      aria-label={accessibilityLabel}
      aria-hidden={!accessibilityLabel}
    />
  );
}
