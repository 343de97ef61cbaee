import React, { useEffect, useState } from 'react';
import { ActivityIndicator, Text } from 'react-native';
%% if hasTabs
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
%% end
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { SafeAreaProvider, SafeAreaView } from 'react-native-safe-area-context';
import { withCurrentTime } from './src/components/withCurrentTime';
%% for screen in screens
import { <%screen.name%> } from './src/screens/<%screen.name%>';
%% end
import { Records } from './src/services/Records';

/** The parameters of each screen. */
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

const views = {
%% for screen in screens
  <%screen.name%>: withCurrentTime(<%screen.name%>),
%% end
};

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
        component={views.<%screen.name%>}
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
          {problem ? <Text>Can't read the stored data: {String(problem)}</Text> : <ActivityIndicator />}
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
          <Stack.Screen name="<%screen.name%>" component={views.<%screen.name%>} options={{ title: '<%screen.label|js%>' }} />
%% end
        </Stack.Navigator>
      </NavigationContainer>
    </SafeAreaProvider>
  );
}
