//
// App.tsx
// <%projectName%>
//
// Main app entry point: reads what was stored, then shows the first screen
//

import React, { useEffect, useState } from 'react';
import { ActivityIndicator, Text } from 'react-native';
%% if hasTabs
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
%% end
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { SafeAreaProvider, SafeAreaView } from 'react-native-safe-area-context';
%% for screen in screens
import { <%screen.name%> } from './src/screens/<%screen.name%>';
%% end
import { Records } from './src/services/Records';

/** The screens, and what each may be opened with. */
type Screens = {
%% if hasTabs
  Tabs: undefined;
%% end
%% for screen in screens
%% if screen.takesItem
  <%screen.name%>: { id?: string } | undefined;
%% else
  <%screen.name%>: undefined;
%% end
%% end
};

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Screens {}
  }
}

const Stack = createNativeStackNavigator<Screens>();
%% if hasTabs
const Tab = createBottomTabNavigator<Screens>();

function Tabs(): React.JSX.Element {
  return (
    <Tab.Navigator
      screenOptions={{
        tabBarActiveTintColor: '#007AFF',
        tabBarIconStyle: { display: 'none' },
        tabBarLabelPosition: 'beside-icon',
        tabBarLabelStyle: { fontSize: 15 },
      }}
    >
%% for screen in tabs
      <Tab.Screen
        name="<%screen.name%>"
        component={<%screen.name%>}
        options={{ title: '<%screen.label|js%>', tabBarLabel: '<%screen.label|js%>' }}
      />
%% end
    </Tab.Navigator>
  );
}
%% end

export default function App(): React.JSX.Element {
  const [isReady, setIsReady] = useState(false);
  const [problem, setProblem] = useState<unknown>();

  useEffect(() => {
    Records.load().then(() => setIsReady(true), setProblem);
  }, []);

  if (!isReady) {
    return (
      <SafeAreaProvider>
        <SafeAreaView>
          {problem ? <Text>What was stored can't be read: {String(problem)}</Text> : <ActivityIndicator />}
        </SafeAreaView>
      </SafeAreaProvider>
    );
  }
  return (
    <SafeAreaProvider>
      <NavigationContainer>
        <Stack.Navigator>
%% if hasTabs
          <Stack.Screen name="Tabs" component={Tabs} options={{ headerShown: false }} />
%% end
%% for screen in others
          <Stack.Screen name="<%screen.name%>" component={<%screen.name%>} options={{ title: '<%screen.label|js%>' }} />
%% end
        </Stack.Navigator>
      </NavigationContainer>
    </SafeAreaProvider>
  );
}
