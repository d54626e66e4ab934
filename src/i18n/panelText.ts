import { fillIn, i18n } from './i18n';
import { panelTexts } from './texts/panel';

export type PanelTextKey = keyof typeof panelTexts;

/** A text of the wall panel in the present language. Numbers are inserted as they are. */
export function panelText(
  key: PanelTextKey,
  params?: Readonly<Record<string, string | number>>,
): string {
  const [english, persian] = panelTexts[key];
  return fillIn(i18n.locale === 'fa' ? persian : english, params);
}
