import type { useAnnouncement as OnPhone } from './useAnnouncement';

/** A browser goes by the roles "status" and "alert". */
export const useAnnouncement: typeof OnPhone = () => {};
