import Calendar from 'lucide-react-native/icons/calendar';
import Clock from 'lucide-react-native/icons/clock';
import { SelectBox } from '@/components/fields/SelectField';

type DateTimeBoxProps = {
  label?: string;
  display: string;
  placeholder?: string;
  /** The default placeholder. */
  prompt: string;
  clock?: boolean;
  disabled?: boolean;
  error?: boolean;
  onPress: () => void;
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
