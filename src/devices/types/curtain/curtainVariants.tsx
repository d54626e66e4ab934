import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { CurtainDevice } from './CurtainDevice';
import type { CurtainLayout } from './curtainLayout';

const variant = (layout: CurtainLayout) =>
  function CurtainVariant(props: DeviceWidgetProps) {
    return <CurtainDevice {...props} {...layout} />;
  };

export const CurtainSVDevice = variant({ orientations: ['vertical'] });
export const CurtainDVDevice = variant({ orientations: ['vertical', 'vertical'] });
/** Its first motor hangs the other way round. */
export const CurtainAmbrelDevice = variant({ orientations: ['horizontal-reverse', 'vertical'] });
export const CurtainSHDevice = variant({ orientations: ['horizontal'] });
export const CurtainDHDevice = variant({ orientations: ['horizontal', 'horizontal'] });
export const WCCurtainHDevice = variant({
  curtainChannelIndices: [2],
  toggleChannelIndices: [0, 1],
  orientations: ['horizontal'],
});
