import { useEffect, useRef, useState } from 'react';
import { memberApi } from '../../../core/api/endpoints/memberApi';
import { useWrite } from '../../../core/api/useWrite';
import type { ResourceId } from '../../../core/model/types';
import { i18n } from '../../../i18n/i18n';
import { choosePhoto, requestPhotoAccess } from '../../../platform/imagePicker';
import { readQrCode } from '../../../platform/qrCodes';
import { AppAlert1B } from '../../../ui/dialogs/alerts';

/** Milliseconds to read a failure before the camera, which still sees the code, takes it again. */
const TIME_TO_READ = 3000;
/** What the service answers to a code that it cannot use. */
const USELESS_CODE: readonly unknown[] = [400, 404];

/** Adds the person to the home whose QR code the camera or a picture shows. One code at a time. */
export function useNewMember(familyPK: ResourceId, onAdded: () => void) {
  const { request } = useWrite(memberApi.createMember, { action: i18n.t('home.familyMemberAdd') });
  const [isAdding, setAdding] = useState(false);
  const [isReading, setReading] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const isBusy = useRef(false);
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(pause.current), []);

  const end = (failure: string | null) => {
    isBusy.current = false;
    setAdding(false);
    setError(failure);
  };

  async function submit(userId: string): Promise<void> {
    setAdding(true);
    const reply = await request(familyPK, { user_id: userId });
    if (reply.ok) {
      onAdded();
      return;
    }
    if (reply.cancelled) {
      end(null);
      return;
    }
    const { status, data } = reply;
    const isUnexplained = data.error === i18n.t('error.badRequest');
    const failure =
      USELESS_CODE.includes(status) && isUnexplained
        ? i18n.t('home.member.qrCodeInvalid')
        : data.error;
    setError(failure);
    pause.current = setTimeout(() => end(failure), TIME_TO_READ);
  }

  async function takeCode(text: string): Promise<void> {
    if (isBusy.current) return;
    isBusy.current = true;
    setError(null);
    await submit(text);
  }

  async function takePicture(): Promise<void> {
    if (isBusy.current) return;
    isBusy.current = true;
    if (!(await requestPhotoAccess())) {
      AppAlert1B(i18n.t('public.warning'), i18n.t('permission.galleryAccessFailed'));
      end(null);
      return;
    }
    const photo = await choosePhoto({ crop: false }).catch(() => null);
    if (!photo) {
      end(null);
      return;
    }
    setReading(true);
    setError(null);
    const text = await readQrCode(photo).catch(() => null);
    if (text) await submit(text);
    else end(i18n.t('home.member.qrCodeNotFound'));
    setReading(false);
  }

  return { isBusy: isAdding || isReading, isReading, error, takeCode, takePicture };
}
