import type * as native from './AppIframe';

export const AppIframe: typeof native.AppIframe = ({ src, title }) => (
  <iframe
    src={src}
    title={title}
    allow="autoplay; encrypted-media; picture-in-picture"
    allowFullScreen
    loading="lazy"
    style={{ display: 'block', width: '100%', height: '100%', border: 0 }}
  />
);
