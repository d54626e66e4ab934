import { draftOf } from '../../../devices/special/gateway/datapoint/pointPresentation';
import type { ModbusDatapoint } from '../../../devices/special/gateway/model/datapoint';
import { modbusGatewayIdentityKey } from '../../../devices/special/gateway/model/points';
import { i18n } from '../../../i18n/i18n';
import { joinParts } from '../../../i18n/joinParts';
import { AppPickerInput } from '../../../ui/form/inputs/AppPickerInput';
import { AppText } from '../../../ui/text/AppText';
import { AutoDirectionTextInput } from '../../../ui/text/AutoDirectionTextInput';
import { datapointValueText } from '../../model/gatewayTexts';
import { SceneSection } from '../kit/SceneSection';
import { SceneSegmented } from '../kit/SceneSegmented';
import { type Draft, isSwitched, isWorded, targetFor } from './datapointChoice';

interface PickerProps {
  points: readonly ModbusDatapoint[];
  /** The identity of the chosen one. */
  chosen: string;
  onChoose: (point: ModbusDatapoint) => void;
}

/** A gateway can have hundreds: they stand in a list that opens. */
export function DatapointPicker({ points, chosen, onChoose }: PickerProps) {
  const items = points.map((point) => ({
    key: modbusGatewayIdentityKey(point),
    label: joinParts(point.group, point.title),
    point,
  }));
  return (
    <SceneSection>
      <AppPickerInput
        data={items}
        selected={items.find(({ key }) => key === chosen)}
        setSelected={({ point }) => onChoose(point)}
        nameLabel="label"
        indexLabel="key"
        iconName="list"
        placeholder={i18n.t('modbusGateway.selectDatapoint')}
      />
    </SceneSection>
  );
}

export function CurrentValue({ point }: { point: ModbusDatapoint }) {
  const value = datapointValueText(point.value, point);
  return <AppText>{i18n.t('modbusGateway.currentValue', { value })}</AppText>;
}

interface ValueProps {
  title: string;
  point: ModbusDatapoint;
  draft: Draft;
  isInvalid: boolean;
  onChange: (draft: Draft) => void;
}

/** Takes a value of the kind that the datapoint has. */
export function ValueField({ title, point, draft, isInvalid, onChange }: ValueProps) {
  const { options, unit, widget } = point;
  const isOnOrOff = isSwitched(point);
  const choices = isOnOrOff
    ? [
        { value: true, label: i18n.t('public.on') },
        { value: false, label: i18n.t('public.off') },
      ]
    : options.map((option) => ({ value: option.value, label: option.label }));
  const isText = isWorded(point);
  return (
    <SceneSection title={title}>
      {choices.length > 0 ? (
        <SceneSegmented
          accessibilityLabel={title}
          options={choices}
          value={isOnOrOff ? draft : targetFor(point, draft)}
          onChange={onChange}
        />
      ) : null}
      {isOnOrOff || widget === 'select' ? null : (
        // Names that some values have are no list of all that it takes.
        <AutoDirectionTextInput
          value={typeof draft === 'string' ? draft : draftOf(point, draft)}
          onChangeText={onChange}
          accessibilityLabel={title}
          accessibilityState={{ invalid: isInvalid && Boolean(draft) }}
          keyboardType={isText ? 'default' : 'numbers-and-punctuation'}
          inputMode={isText ? 'text' : 'decimal'}
          prefixLabel={unit || undefined}
        />
      )}
    </SceneSection>
  );
}
