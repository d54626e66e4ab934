import { useEffect, useState } from 'react';
import type { CodeReason } from '../../core/api/endpoints/codeApi';
import { type CodeWizard, createCodeWizard } from './codeWizard';
import { sentCode } from './sentCode';

/** The wizard of a screen. Where the app was ended after a code was sent, it goes on with that code. */
export function useCodeWizard(reason: CodeReason): CodeWizard {
  const [wizard] = useState(() => createCodeWizard(reason, sentCode.keep));
  useEffect(() => {
    let isOpen = true;
    void sentCode.read(reason).then((sent) => {
      if (sent && isOpen) wizard.resume(sent);
    });
    return () => {
      isOpen = false;
      sentCode.forget();
    };
  }, [wizard, reason]);
  return wizard;
}
