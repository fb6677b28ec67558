import { fireEvent, screen } from '@testing-library/react-native';

export const press = (text: string | RegExp) => fireEvent.press(screen.getByText(text));

export const typeInto = (label: string, text: string) =>
  fireEvent.changeText(screen.getByLabelText(label), text);

export const flip = (label: string, on: boolean) =>
  fireEvent(screen.getByLabelText(label), 'valueChange', on);
