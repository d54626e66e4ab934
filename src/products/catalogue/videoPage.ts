const REFERENCES: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

/** A page that is filled by one video. No address can leave the attribute in which it stands. */
export function buildHtml(src: string): string {
  const address = src.replace(/[&<>"']/g, (sign) => REFERENCES[sign] ?? sign);
  return `<!DOCTYPE html>
<html>
<head>
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no">
<style>
html, body { margin: 0; padding: 0; width: 100%; height: 100%; background: #000; overflow: hidden; }
iframe { display: block; width: 100%; height: 100%; border: 0; }
</style>
</head>
<body><iframe src="${address}" allow="autoplay; encrypted-media; picture-in-picture" allowfullscreen></iframe></body>
</html>`;
}
