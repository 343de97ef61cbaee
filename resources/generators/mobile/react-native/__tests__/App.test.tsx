import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import React from 'react';
import { act, create, ReactTestRenderer } from 'react-test-renderer';
import App from '../App';
%% if screens
import * as screens from '../src/screens';
%% end

// On a phone, the app waits until it knows the size of the safe area. Tests have to provide it.
jest.mock('react-native-safe-area-context', () => jest.requireActual('react-native-safe-area-context/jest/mock').default);

// The first test loads all packages, which can exceed Jest's default timeout of five seconds.
jest.setTimeout(60_000);

let rendered: ReactTestRenderer;

async function render(element: React.ReactElement): Promise<void> {
  await act(async () => {
    rendered = create(element);
    await new Promise<void>(resolve => setTimeout(() => resolve(), 0));
  });
}

// Lists keep rendering after their test unless they're unmounted.
afterEach(() => {
  act(() => rendered.unmount());
});
%% if screens

test('The app shows its first screen', async () => {
  await render(<App />);
  const shown = Object.values(screens).filter(screen => rendered.root.findAllByType(screen).length > 0);
  expect(shown).not.toHaveLength(0);
});

test.each(Object.entries(screens))('%s opens', async (name, component) => {
  const Stack = createNativeStackNavigator();
  await render(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name={name} component={component} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  expect(rendered.root.findAllByType(component)).toHaveLength(1);
});
%% else

test('The app opens', async () => {
  await render(<App />);
  expect(rendered.toJSON()).not.toBeNull();
});
%% end
