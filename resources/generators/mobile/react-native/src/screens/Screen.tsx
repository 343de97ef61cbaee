//
// <%name%>.tsx
// <%purpose|comment%>
//

import React, { useState, useEffect } from 'react';
import {
%% for component in components
  <%component%>,
%% end
} from 'react-native';
import { AppService } from '../services/AppService';
%% if modelImports
import { <%modelImports%> } from '../types';
%% end

export function <%name%>(): React.JSX.Element {
  const [isLoading, setIsLoading] = useState(false);
  // __LLM_STATE_VARIABLES__
  // Add state variables appropriate for: <%purpose|comment%>

%% if loadsData
  useEffect(() => {
    // Load initial data
    loadData();
  }, []);

  const loadData = () => {
    // __LLM_LOAD_DATA__
  };

%% end
%% for link in links
  const navigateTo<%link%> = () => {
    // Navigation to <%link%>
  };

%% end
  // __LLM_EVENT_HANDLERS__
  // Add event handlers appropriate for: <%purpose|comment%>

  return (
    <SafeAreaView style={styles.container}>
      {/* __LLM_BUILD_METHOD__
          Screen: <%name%>
          Purpose: <%purpose|comment%>
          UI Elements: <%elementsText|comment%>

          Build the UI using:
          - State variables defined above
          - Event handlers defined above
          - AppService for business logic
          - StyleSheet styles defined below
      */}
      <View style={styles.content}>
        <Text style={styles.title}><%label|jsx%></Text>
        {/* Replace with actual implementation */}
      </View>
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

