import { expect, it } from 'vitest';
import { resolveImageAddress } from './imageAddress';

it('loads only pictures of our own server over https instead of http', () => {
  const server = 'https://home.example/backend/api/';
  const cases = {
    'http://home.example/backend/media/1.png': 'https://home.example/backend/media/1.png',
    'http://home.example/static/1.png': 'http://home.example/static/1.png',
    'http://other.example/backend/1.png': 'http://other.example/backend/1.png',
    'https://other.example/1.png': 'https://other.example/1.png',
    'file:///photo.jpg': 'file:///photo.jpg',
  };
  for (const [address, shown] of Object.entries(cases)) {
    expect(resolveImageAddress(address, server)).toBe(shown);
  }
  for (const strange of [null, undefined, '', 5, { en: 'http://home.example/backend/1.png' }]) {
    expect(resolveImageAddress(strange, server)).toBeNull();
  }
  const local = 'http://127.0.0.1:8080/backend/1.png';
  expect(resolveImageAddress(local, 'http://127.0.0.1:8080/backend/')).toBe(local);
});
