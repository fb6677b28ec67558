import Calendar from 'lucide-react-native/icons/calendar';
import Clock from 'lucide-react-native/icons/clock';
import { SelectBox, type SelectBoxProps } from '@/components/fields/SelectField';

type DateTimeBoxProps = Omit<SelectBoxProps, 'caption' | 'icon' | 'keepsCaption'> & {
  placeholder?: string;
  /** The default placeholder. */
  prompt: string;
  clock?: boolean;
};

export type DateTimeFieldProps = Pick<
  DateTimeBoxProps,
  'label' | 'placeholder' | 'disabled' | 'error'
> & {
  value: string;
  onChange: (value: string) => void;
};

/** A placeholder in words names the field; digits are an example of what to enter. */
const isName = (placeholder?: string) => /[а-яё]/i.test(placeholder ?? '');

export function DateTimeBox({ placeholder, prompt, clock, ...box }: DateTimeBoxProps) {
  return (
    <SelectBox
      {...box}
      caption={placeholder ?? prompt}
      keepsCaption={placeholder !== prompt && isName(placeholder)}
      icon={clock ? Clock : Calendar}
    />
  );
}
