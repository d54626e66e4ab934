export type NoticeType = 'success' | 'warning' | 'danger' | 'info';

export interface Notice {
  message: string;
  description?: string;
  type: NoticeType;
  /** Milliseconds. */
  duration?: number;
  /** Nobody asked for it: the answer to a press goes first. */
  canWait?: boolean;
  /** With it the notice stands in the way until somebody has answered, and calls this then. */
  onRead?: () => void;
}

let present: ((notice: Notice) => void) | null = null;

/** The kit's flash messages register here, so that the websocket can show what the service says. */
export function registerNoticePresenter(presenter: (notice: Notice) => void): void {
  present = presenter;
}

export function showNotice(notice: Notice): void {
  present?.(notice);
}
