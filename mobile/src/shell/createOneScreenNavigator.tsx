import {
  createNavigatorFactory,
  type DefaultNavigatorOptions,
  type EventMapBase,
  type ParamListBase,
  type StackNavigationState,
  StackRouter,
  useNavigationBuilder,
} from '@react-navigation/native';

export type StackProps = DefaultNavigatorOptions<
  ParamListBase,
  string | undefined,
  StackNavigationState<ParamListBase>,
  object,
  EventMapBase,
  unknown
>;

function OneScreenNavigator(props: StackProps) {
  const { state, descriptors, render } = useNavigationBuilder(StackRouter, props);
  const route = state.routes[state.index];
  return render(route && descriptors[route.key]?.render());
}

/**
 * For a navigator that has one screen at a time. A native stack would put 30 more components above
 * it, and React walks up through all of them whenever anything changes.
 */
export const createOneScreenNavigator = createNavigatorFactory(OneScreenNavigator);
