import { Component, type ReactNode } from 'react';
import { i18n } from '../../i18n/i18n';
import { AppRequestState } from './AppRequestState';

interface Props {
  children: ReactNode;
  /** What the part is about, where nothing beside it says that. */
  name?: string;
  /** Stands there in place of the usual words. */
  fallback?: ReactNode;
}

/** What cannot be drawn would take everything around it with it. Here it costs only this part. */
export class FailureBoundary extends Component<Props> {
  override state = { hasFailed: false };

  static getDerivedStateFromError = () => ({ hasFailed: true });

  override render() {
    const { children, name, fallback } = this.props;
    if (!this.state.hasFailed) return children;
    if (fallback) return fallback;
    const title = i18n.t('requestState.partTitle');
    return (
      <AppRequestState
        compact
        state="error"
        icon="error-outline"
        title={name ?? title}
        message={name ? title : i18n.t('requestState.partMessage')}
        onRetry={() => this.setState({ hasFailed: false })}
      />
    );
  }
}
