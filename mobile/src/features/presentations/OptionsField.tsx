import { useState } from 'react';
import { optionsState } from '@/components/fields/optionsState';
import { SelectBox } from '@/components/fields/SelectField';
import { OptionsPickerModal, type OptionsPickerProps } from './OptionsPickerModal';

type Props = OptionsPickerProps & {
  label?: string;
  /** Shown while nothing is chosen. */
  prompt: string;
  /** Shown for a chosen id that is not among the options; the id itself by default. */
  unknownLabel?: string;
  disabled?: boolean;
  /** Where another control has taken the box's place; a picker that is open stays open. */
  hidesBox?: boolean;
  /** For options that are fetched only when the picker opens. */
  onOpen?: () => void;
};

/** A select box with its `OptionsPickerModal`. */
export function OptionsField({
  label,
  prompt,
  unknownLabel,
  disabled,
  hidesBox,
  onOpen,
  ...picker
}: Props) {
  const [isOpen, setOpen] = useState(false);
  const { options, selectedId, query } = picker;
  const { loading } = optionsState(query);
  const chosen = options.find(({ id }) => id === selectedId)?.label;
  return (
    <>
      {!hidesBox && (
        <SelectBox
          label={label}
          caption={prompt}
          keepsCaption={false}
          display={chosen ?? (loading ? '' : (unknownLabel ?? selectedId))}
          loading={loading}
          disabled={disabled}
          onPress={() => {
            setOpen(true);
            onOpen?.();
          }}
        />
      )}
      {isOpen && <OptionsPickerModal visible onClose={() => setOpen(false)} {...picker} />}
    </>
  );
}
