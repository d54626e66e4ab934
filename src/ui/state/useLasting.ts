import { useEffect, useState } from 'react';

/** Milliseconds after which a wait is put into words. Most devices answer long before. */
const PATIENCE = 800;

/** True once something has been so for longer than people notice. */
export function useLasting(isOn: boolean): boolean {
  const [hasLasted, setHasLasted] = useState(false);
  useEffect(() => {
    if (!isOn) return undefined;
    const timer = setTimeout(() => setHasLasted(true), PATIENCE);
    return () => {
      clearTimeout(timer);
      setHasLasted(false);
    };
  }, [isOn]);
  return isOn && hasLasted;
}
