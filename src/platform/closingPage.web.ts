import type { askBeforeClosing as OnPhone } from './closingPage';

export const askBeforeClosing: typeof OnPhone = () => {
  const ask = (event: BeforeUnloadEvent) => event.preventDefault();
  window.addEventListener('beforeunload', ask);
  return () => window.removeEventListener('beforeunload', ask);
};
