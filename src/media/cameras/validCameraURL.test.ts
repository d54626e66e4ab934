import { expect, it } from 'vitest';
import { validCameraURL } from './validCameraURL';

it.each([
  'http://cam',
  ' \trtsp://admin:p%40ss@192.168.1.9:554/live?channel=1 ',
  'RTSP://[fe80::1]:0554/live',
  'https://my_cam.local?x',
  'http://:secret@cam',
])('takes %j', (address) => expect(validCameraURL(address)).toBe(true));

it.each([
  '',
  'http://',
  'http://cam\n',
  'http://cam/a b',
  'http://cam/100%',
  'http://cam/%zz',
  'ftp://cam',
  'cam.local/live',
  'http://a@b@cam',
  'http://@cam',
  'http://user@',
  'http://cam:0',
  'http://cam:65536',
  'http://cam:port',
  'http://[cam]',
  'http://کم',
  null,
])('refuses %j', (address) => expect(validCameraURL(address)).toBe(false));

it('knows RTSP on Android alone', () => {
  expect(validCameraURL('rtsp://cam', 'web')).toBe(false);
  expect(validCameraURL('http://cam', 'web')).toBe(true);
});
