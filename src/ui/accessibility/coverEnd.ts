/** Tells how much of a page's lower end lies under something else. A phone's lists know it from their content. */
export function coverEnd(_page: unknown, _height: number): void {}
