import { renderInApp } from '@test/render';
import { screen } from '@testing-library/react-native';
import type { ComponentProps } from 'react';
import { TaskBulkBar } from './TaskBulkBar';

test.each([
  ['shown', 'house', true],
  ['archived by a colleague, and out of sight', 'garden', false],
])('tasks can be moved to a project that is %s', async (_, target, isEnabled) => {
  const s = {
    bulkSelectedTaskIds: new Set(['a']),
    bulkMoveTargetProjectId: target,
    bulkReassignProjectM: { isPending: false },
    projectsForSelect: [{ id: 'house', name: 'Дом' }],
  };
  renderInApp(<TaskBulkBar s={s as unknown as ComponentProps<typeof TaskBulkBar>['s']} />);
  const move = await screen.findByRole('button', { name: 'Перенести' });
  expect(move.props.accessibilityState.disabled).toBe(!isEnabled);
});
