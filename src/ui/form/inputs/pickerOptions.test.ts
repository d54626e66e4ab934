import { expect, it } from 'vitest';
import { resolvePath } from './pickerOptions';

it('finds a picture inside a record', () => {
  expect(resolvePath({ product: { pic: 'a.png' } }, 'product.pic')).toBe('a.png');
  expect(resolvePath({ product: null }, 'product.pic')).toBeUndefined();
});
