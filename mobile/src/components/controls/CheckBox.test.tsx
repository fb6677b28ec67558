import { renderInApp } from '@test/render';
import { fireEvent, screen } from '@testing-library/react-native';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { noteAct, noteTouch } from '@/lib/doubleTap';
import { CheckBox } from './CheckBox';
import { Chip } from './Chips';

type ControlProps = { isOn: boolean; onPress: () => void };

const Ticked = ({ isOn, onPress }: ControlProps) => (
  <CheckBox label="Звук" checked={isOn} onPress={onPress}>
    <View />
  </CheckBox>
);
const Chosen = ({ isOn, onPress }: ControlProps) => (
  <Chip title="Звук" selected={isOn} onPress={onPress} />
);

test.each([
  ['tick', Ticked],
  ['chip', Chosen],
])('a double tap on a %s turns it once, and a later tap turns it back', (_, Control) => {
  const shown: boolean[] = [];
  function Host(): ReactNode {
    const [isOn, setIsOn] = useState(false);
    return (
      <Control
        isOn={isOn}
        onPress={() => {
          shown.push(!isOn);
          setIsOn(!isOn);
        }}
      />
    );
  }
  renderInApp(<Host />);
  noteAct();
  for (const timestamp of [10_000, 10_200, 12_000]) {
    const nativeEvent = { pageX: 30, pageY: 100, timestamp };
    noteTouch(nativeEvent);
    fireEvent.press(screen.getByRole(/checkbox|button/, { name: 'Звук' }), { nativeEvent });
  }
  expect(shown).toEqual([true, false]);
});
