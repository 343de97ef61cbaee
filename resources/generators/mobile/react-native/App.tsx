//
// App.tsx
// <%projectName%>
//
%% if hasTabs
// Main app entry point with tab navigation
%% else
// Main app entry point - single screen app
%% end
//

import React from 'react';
%% if hasTabs
import { NavigationContainer } from '@react-navigation/native';
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
%% end
import { SafeAreaProvider } from 'react-native-safe-area-context';
%% for screen in screens
import { <%screen.name%> } from './src/screens/<%screen.name%>';
%% end

%% if hasTabs
const Tab = createBottomTabNavigator();

%% end
export default function App(): React.JSX.Element {
  return (
    <SafeAreaProvider>
%% if hasTabs
      <NavigationContainer>
        <Tab.Navigator
          screenOptions={{
            headerShown: true,
            tabBarActiveTintColor: '#007AFF',
          }}
        >
%% for screen in screens
        <Tab.Screen
          name="<%screen.label%>"
          component={<%screen.name%>}
          options={{
            tabBarLabel: '<%screen.label%>',
          }}
        />
%% end
        </Tab.Navigator>
      </NavigationContainer>
%% else
%% for screen in screens
      <<%screen.name%> />
%% end
%% end
    </SafeAreaProvider>
  );
}
