import { describe, expect, it } from 'vitest';
import { pickerListHeight, resolvePath } from './pickerOptions';

describe('picker list', () => {
  it.each([
    [3, 800, 150],
    [20, 800, 400],
    [20, 80, 50],
  ])('of %i rows in a window of %i is %i high', (rows, window, height) =>
    expect(pickerListHeight(rows, window)).toBe(height),
  );

  it('finds a picture inside a record', () => {
    expect(resolvePath({ product: { pic: 'a.png' } }, 'product.pic')).toBe('a.png');
    expect(resolvePath({ product: null }, 'product.pic')).toBeUndefined();
  });
});
