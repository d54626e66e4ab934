import { expect, test } from 'vitest';
import { buildHtml } from './videoPage';

test('an address cannot add anything to the page', () => {
  const page = buildHtml(`https://video.example/?a=1&b='2'"><script>alert(1)</script>`);
  expect(page).toContain(
    'src="https://video.example/?a=1&amp;b=&#39;2&#39;&quot;&gt;&lt;script&gt;alert(1)&lt;/script&gt;"',
  );
  expect(page).not.toContain('<script');
});
