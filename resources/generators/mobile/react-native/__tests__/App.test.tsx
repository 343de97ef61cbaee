import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import React from 'react';
import { act, create, ReactTestRenderer } from 'react-test-renderer';
import App from '../App';
%% if screens
import * as screens from '../src/screens';
%% end

// What opens first loads all packages, and a busy computer needs more than the usual five seconds for that
jest.setTimeout(60_000);

let shown: ReactTestRenderer | undefined;

async function open(element: React.ReactElement): Promise<void> {
  await act(async () => {
    shown = create(element);
    await new Promise<void>(resolve => setTimeout(() => resolve(), 0));
  });
}

// A list would go on drawing after its test
afterEach(() => {
  act(() => shown?.unmount());
});

test('The app opens', async () => {
  await open(<App />);
});
%% if screens

test.each(Object.entries(screens))('%s opens', async (name, component) => {
  const Stack = createNativeStackNavigator();
  await open(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name={name} component={component} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
});
%% end
