import { expect, test } from 'vitest';
import { readCategories, readProductDetail, readProducts } from './catalogueRecords';

test('shows a catalogue without its broken entries', () => {
  const lamp = { pk: 1, name: 'Lamp', product_pic: '/lamp.png' };
  const broken = [null, 'Lamp', [], {}, { name: 'No id' }, { pk: null }, { pk: ' ' }, { pk: {} }];
  expect(readProducts([...broken, lamp, { ...lamp, pk: '1', name: 'Twice' }])).toEqual([lamp]);
  expect(readCategories([...broken, { pk: 'a', name: 7, category_pic: null }])).toEqual([
    { pk: 'a', name: '', category_pic: '' },
  ]);
});

test('reads a product of which only some is known', () => {
  const product = readProductDetail(4, {
    pk: 9,
    name: ' Lamp ',
    description_text_1: { en: 'Lamp' },
    description_video_1: 'https://video.example/1',
    tutorial_video_1: 'javascript:alert(1)',
    firmware: { local_url: 'http://192.168.4.1', ssid_prefix: null },
  });
  expect(product).toMatchObject({
    pk: 4,
    name: 'Lamp',
    description_text_1: '',
    description_video_1: 'https://video.example/1',
    tutorial_video_1: '',
    tutorial_video_2: '',
    firmware: { local_url: 'http://192.168.4.1', ssid_prefix: '' },
  });
  expect(readProductDetail(4, { firmware: 'none' }).firmware.local_url).toBe('');
});
