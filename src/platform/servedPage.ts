/** Whether the server has a newer page than the running one, whose scripts may be gone. A phone has its own. */
export const isPageOutdated = async (): Promise<boolean> => false;
