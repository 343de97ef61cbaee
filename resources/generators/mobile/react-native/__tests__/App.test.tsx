import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import React from 'react';
import { act, create } from 'react-test-renderer';
import App from '../App';
%% if screens
import * as screens from '../src/screens';
%% end

async function open(element: React.ReactElement): Promise<void> {
  await act(async () => {
    create(element);
    await new Promise<void>(resolve => setTimeout(() => resolve(), 0));
  });
}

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
