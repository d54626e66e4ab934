import { useEffect } from 'react';
import { View } from 'react-native';
import { introductionApi } from '../../core/api/endpoints/introductionApi';
import { useApiResource } from '../../core/api/useApiResource';
import { buildConfig } from '../../core/config/buildConfig';
import { isList, isPlainRecord } from '../../core/model/records';
import { i18n } from '../../i18n/i18n';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { IntroSlides, type IntroSlide } from './IntroSlides';

/** Stands between a first sign-in and the home. Every way through it ends with `setIsFirst(false)`. */
export function IntroScreen({ setIsFirst }: { setIsFirst: (isFirst: boolean) => void }) {
  const { theme } = useActiveTheme();
  const reading = useApiResource(introductionApi.getIntroductionList, {
    validate: isList,
    isEmpty: (list) => !list.some(isSlide),
  });
  const { request, empty } = reading;
  const slides = reading.data?.filter(isSlide);
  const end = () => setIsFirst(false);

  useEffect(() => {
    void request(buildConfig.version);
  }, [request]);
  useEffect(() => {
    if (empty) setIsFirst(false);
  }, [empty, setIsFirst]);

  if (slides?.length) return <IntroSlides slides={slides} onDone={end} />;
  return (
    <View style={{ flex: 1, justifyContent: 'center', backgroundColor: theme.background }}>
      {reading.failed ? (
        <AppRequestState
          state="error"
          message={reading.errorMessage}
          onRetry={() => void reading.retry()}
          secondaryLabel={i18n.t('intro.skip')}
          onSecondaryPress={end}
        />
      ) : (
        <AppRequestState state="loading" />
      )}
    </View>
  );
}

const SLIDE_TEXTS = ['title', 'image', 'description', 'bg_color'];

/** A slide may lack a text, but what is no text must not reach the screen. */
const isSlide = (slide: unknown): slide is IntroSlide =>
  isPlainRecord(slide) &&
  SLIDE_TEXTS.every((name) => slide[name] == null || typeof slide[name] === 'string');
