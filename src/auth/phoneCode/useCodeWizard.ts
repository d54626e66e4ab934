import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import type { CodeReason } from '../../core/api/endpoints/codeApi';
import { type CodeWizard, createCodeWizard } from './codeWizard';
import { sentCode } from './sentCode';

/** The wizard of a screen. Where the app or its screen was ended after a code was sent, it goes on with that code. */
export function useCodeWizard(reason: CodeReason): CodeWizard {
  const navigation = useNavigation();
  const [wizard] = useState(() => createCodeWizard(reason, sentCode.keep));
  useEffect(() => {
    let isOpen = true;
    void sentCode.read(reason).then((sent) => {
      if (sent && isOpen) wizard.resume(sent);
    });
    return () => {
      isOpen = false;
    };
  }, [wizard, reason]);
  // Whoever leaves gives it up. A screen that Android makes anew says no farewell.
  useEffect(() => navigation.addListener('beforeRemove', () => sentCode.forget()), [navigation]);
  return wizard;
}
