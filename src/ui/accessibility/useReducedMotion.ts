import { useEffect, useState } from 'react';
import { AccessibilityInfo } from 'react-native';

/** False until the system has answered; follows the setting while the component lives. */
export function useReducedMotion(): boolean {
  const [reduced, setReduced] = useState(false);
  useEffect(() => {
    let mounted = true;
    void AccessibilityInfo.isReduceMotionEnabled().then((answer) => {
      if (mounted) setReduced(answer);
    });
    const subscription = AccessibilityInfo.addEventListener('reduceMotionChanged', setReduced);
    return () => {
      mounted = false;
      subscription.remove();
    };
  }, []);
  return reduced;
}
