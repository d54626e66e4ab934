import { describe, expect, it, vi } from 'vitest';
import { pickPhoto, type PhotoLibrary } from './photoPick';

describe('picking a photo', () => {
  const library = (photo: Awaited<ReturnType<PhotoLibrary['choose']>>, granted = true) => ({
    requestAccess: () => Promise.resolve(granted),
    choose: vi.fn(() => Promise.resolve(photo)),
  });

  it.each([
    [{ uri: 'file:///a.b/12.jpeg' }, { name: 'photo.jpeg', type: 'image/jpeg' }],
    [
      { uri: 'blob:1', fileName: 'me.png', mimeType: 'image/png' },
      { name: 'me.png', type: 'image/png' },
    ],
  ])('names the file of %j', async (photo, file) => {
    const result = await pickPhoto(library(photo), () => true);
    expect(result).toEqual({ outcome: 'picked', file: { uri: photo.uri, ...file } });
  });

  it.each([
    ['cancelled', library(null)],
    ['failed', library({})],
    ['refused', library({ uri: 'a.png' }, false)],
    ['failed', { ...library(null), choose: () => Promise.reject(new Error('no library')) }],
  ])('ends as %s', async (outcome, source) =>
    expect(await pickPhoto(source, () => true)).toEqual({ outcome }),
  );

  it('delivers nothing to a form that has gone or was locked meanwhile', async () => {
    let wanted = true;
    const late = library({ uri: 'a.png' });
    late.choose.mockImplementation(() => {
      wanted = false;
      return Promise.resolve({ uri: 'a.png' });
    });
    expect(await pickPhoto(late, () => wanted)).toEqual({ outcome: 'unwanted' });
    const never = library({ uri: 'a.png' });
    expect(await pickPhoto(never, () => false)).toEqual({ outcome: 'unwanted' });
    expect(never.choose).not.toHaveBeenCalled();
  });
});
