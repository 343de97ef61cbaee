import { NavigationContext } from '@react-navigation/native';
import React, { useContext, useEffect, useMemo, useState } from 'react';
import { AppState } from 'react-native';

/**
 * Re-renders a screen when the app returns to the foreground. Phones keep apps in memory, so a screen that shows
 * what's due today would still show yesterday's list the next morning.
 */
export function withCurrentTime<Props extends object>(Screen: React.ComponentType<Props>): React.ComponentType<Props> {
  return function CurrentScreen(props: Props) {
    const navigation = useContext(NavigationContext);
    const [openedAt, setOpenedAt] = useState(() => new Date());

    useEffect(() => {
      const subscription = AppState.addEventListener('change', state => {
        if (state === 'active') setOpenedAt(new Date());
      });
      return () => subscription.remove();
    }, []);

    // This object is recreated when the date or the time zone changes, so that useFocusEffect reloads the screen's data.
    const today = `${openedAt.toDateString()} ${openedAt.getTimezoneOffset()}`;
    const current = useMemo(() => navigation && { ...navigation, today }, [navigation, today]);

    return (
      <NavigationContext.Provider value={current}>
        <Screen {...props} />
      </NavigationContext.Provider>
    );
  };
}
