// <%purpose|comment%>

import React, { useCallback, useState } from 'react';
import {
%% for component in components
  <%component%>,
%% end
} from 'react-native';
import { <%navigationImports%> } from '@react-navigation/native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { AppService } from '../services/AppService';
%% if modelImports
import { <%modelImports%> } from '../types';
%% end

export function <%name%>(): React.JSX.Element {
%% if links
  const navigation = useNavigation();
%% end
%% for model in models
  const [<%model.list%>, <%model.setter%>] = useState(() => AppService.getAll<%model.plural%>());
%% end
%% if item
  // The item that was tapped to open this screen, if any
  const params = useRoute().params as { id?: string } | undefined;
  const item = AppService.get<%item%>(params?.id);
%% end

  // Runs each time the screen is shown, because other screens may have changed the data. Also call it after each change.
  const loadData = useCallback(() => {
%% for model in models
    <%model.setter%>(AppService.getAll<%model.plural%>());
%% end
  }, []);
  useFocusEffect(loadData);
%% if item
%% if links

  // Go back if the item was deleted on another screen.
  useFocusEffect(
    useCallback(() => {
      if (params?.id && !AppService.get<%item%>(params.id)) navigation.goBack();
    }, [navigation, params?.id]),
  );
%% end
%% end

%% for link in links
%% if link.item
  const navigateTo<%link.name%> = (tapped?: <%link.item%>) => {
    navigation.navigate('<%link.name%>', { id: tapped?.id });
  };
%% else
  const navigateTo<%link.name%> = () => {
    navigation.navigate('<%link.name%>');
  };
%% end

%% end
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.container}>
      {/* __LLM_BUILD_METHOD__ */}
      <View style={styles.content} />
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  container: {
    flex: 1,
    backgroundColor: '#f5f5f5',
  },
  content: {
    flex: 1,
    padding: 16,
  },
  title: {
    fontSize: 24,
    fontWeight: 'bold',
    marginBottom: 16,
    color: '#333',
  },
  input: {
    backgroundColor: '#fff',
    borderRadius: 8,
    padding: 12,
    fontSize: 18,
    borderWidth: 1,
    borderColor: '#ddd',
    marginBottom: 16,
  },
  button: {
    backgroundColor: '#007AFF',
    padding: 16,
    borderRadius: 8,
    alignItems: 'center',
    marginBottom: 12,
  },
  buttonText: {
    color: '#fff',
    fontSize: 18,
    fontWeight: '600',
  },
  output: {
    backgroundColor: '#fff',
    padding: 16,
    borderRadius: 8,
    marginTop: 16,
  },
  outputText: {
    fontSize: 20,
    fontWeight: 'bold',
    color: '#333',
    textAlign: 'center',
  },
  errorText: {
    color: '#ff3b30',
    fontSize: 14,
    marginTop: 8,
    textAlign: 'center',
  },
  listItem: {
    backgroundColor: '#fff',
    padding: 16,
    borderRadius: 8,
    marginBottom: 8,
  },
  listItemTitle: {
    fontSize: 16,
    fontWeight: '600',
    color: '#333',
  },
  listItemSubtitle: {
    fontSize: 14,
    color: '#666',
    marginTop: 4,
  },
});

