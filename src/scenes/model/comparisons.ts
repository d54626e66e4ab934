import { i18n, type PlainTextKey } from '../../i18n/i18n';

const COMPARISONS: Readonly<Partial<Record<string, PlainTextKey>>> = {
  '==': 'triggerGuide.op.equal',
  '!=': 'triggerGuide.op.unequal',
  '>': 'triggerGuide.op.more',
  '<': 'triggerGuide.op.less',
  '>=': 'triggerGuide.op.atLeast',
  '<=': 'triggerGuide.op.atMost',
};

/** Signs in English, words in Persian: from right to left, people take "<" for "more" or for "less". */
export function comparisonText(op: string): string {
  const key = COMPARISONS[op];
  return key ? i18n.t(key) : op;
}
