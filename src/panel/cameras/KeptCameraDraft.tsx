import { useEffect, useEffectEvent } from 'react';
import type { CameraValues } from '../../media/cameras/CameraForm';
import { useFormField } from '../../ui/form/formContext';
import { type CameraPlace, keepDraft, takeDraft } from './keptDraft';

/**
 * Stands in the form of a camera. Whoever looks at another app for the address locks the panel, and
 * finds here what was typed before.
 */
export function KeptCameraDraft({ stored, ...place }: CameraPlace & { stored: CameraValues }) {
  const name = useFormField('name');
  const url = useFormField('url');
  const restore = useEffectEvent(() => {
    const draft = takeDraft(place);
    if (!draft) return;
    name.setValue(draft.name);
    url.setValue(draft.url);
  });
  const keep = useEffectEvent(() => {
    const isChanged = name.value !== stored.name || url.value !== stored.url;
    if (isChanged) keepDraft({ ...place, name: name.value, url: url.value });
  });
  useEffect(() => {
    restore();
    return () => keep();
  }, []);
  return null;
}
