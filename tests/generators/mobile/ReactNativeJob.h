/*
 * Sets up a run that designs and writes the example app as a React Native project, with shell
 * scripts in place of npm and npx. The replies cover each step from the data models to the
 * screens. The npm script answers questions about releases, and the npx script both creates the
 * project and plays the project's own tools. Tests replace single replies or scripts before they
 * call generate().
 */
#pragma once

#include "generators/JobWithTools.h"

using namespace Qt::StringLiterals;

/// Generates the example's app with a model that designs and completes it, and tools that don't find any errors.
struct ReactNativeJob : JobWithTools
{
    // Shared so that tests can also send it as the answer to a retry or a repair. Prompts for
    // screens quote its method signatures, such as `static countAll(): number`.
    static inline const QString service = uR"(import { Habit } from '../types';
import { Records } from './Records';
export class AppService {
  private static readonly habitList = new Records<Habit>('Habit');
  static getHabit(id?: string) { return AppService.habitList.find(id); }
  static saveHabit(item: Habit) { AppService.habitList.save(item); }
  static updateHabit(item: Habit) { AppService.habitList.save(item); }
  static deleteHabit(item: Habit) { AppService.habitList.delete(item.id); }
  static getAllHabits() { return AppService.habitList.getAll(); }
  static countAll(): number {
    return AppService.getAllHabits().length;
  }
})"_s;

    /// Doesn't have an export, an import of React, or a style sheet.
    static QString screen(const QString& name)
    {
        return uR"(```tsx
import { Text } from "react-native";
import { useNavigation } from '@react-navigation/native';
import { AppService } from '../services/AppService';

function %1() {
  const navigation = useNavigation();
  return <Text style={styles.title} onPress={() => navigation.navigate('StatsScreen')}>Don't stop: {AppService.countAll()}</Text>;
}

const styles = { title: { fontWeight: 'bold' } };
```)"_s.arg(name);
    }

    ReactNativeJob() : JobWithTools(u"react-native"_s)
    {
        // Tests change these by index, so the order matters: models, screens, service, README,
        // HomeScreen, StatsScreen. The design also names a model "User" and a screen "Profile"
        // that don't exist, which the generator has to ignore, while "Stats" has to lead to
        // StatsScreen.
        replies = {
            {u"senior software architect"_s, u"DATA MODELS:\n- Habit: title (string), lastDone (date, optional)"_s},
            {u"SCREEN STRUCTURE"_s, u"SCREENS:\n- HomeScreen:\n  - Purpose: List habits\n  - Models: habits, User\n"
                                    u"  - NavigatesTo: Stats, Profile\n- StatsScreen:\n  - Purpose: See the week"_s},
            {u"Generate the service methods"_s, service},
            {u"Generate a README"_s, u"# Habit Keeper"_s},
            {u"export HomeScreen,"_s, screen(u"HomeScreen"_s)},
            {u"export StatsScreen,"_s, screen(u"StatsScreen"_s)}};
        // The first matching pattern answers, and other npm commands succeed silently. 0.88.0
        // accepts the widest range of Node.js versions but isn't among the template's versions, so
        // it must never be chosen.
        standIn(u"npm"_s, R"(case "$*" in
            *template*) echo '["0.80.3", "0.86.3", "0.87.1"]' ;;
            *engines*) echo '[{"version": "0.80.3", "engines.node": ">=18"},
                              {"version": "0.86.3", "engines.node": "^20.19.4 || >= 22.1"},
                              {"version": "0.87.1", "engines.node": "^22.13.0 || >= 26.0.0"},
                              {"version": "0.88.0", "engines.node": ">=18"}]' ;;
            *time*) echo '{"0.80.0": "2025-06-12T16:35:01Z", "0.81.0": "2025-08-12T11:20:33Z"}' ;;
        esac)");
        standInForNpx("", "");
    }

    /// The first commands run before the project is created. The second ones take the place of one of the project's
    /// tools.
    void standInForNpx(const QByteArray& beforeCreating, const QByteArray& tool) const
    {
        // npx may download the tool that creates the project without asking, but must not download
        // a missing project tool. Exit code 9 shows that the setting was wrong. App.tsx and
        // package.json play the template's files: the generator replaces the first and merges its
        // changes into the second.
        standIn(u"npx"_s, R"(if [ "$2" = init ]; then
                                 [ $npm_config_yes = true ] || exit 9
                                 )" +
                              beforeCreating + R"(
                                 mkdir -p $3 && cd $3 && echo old >App.tsx
                                 echo '{"name": "x", "scripts": {"test": "jest"}}' >package.json
                                 exit
                             fi
                             [ $npm_config_yes = false ] || exit 9
                             )" +
                              tool);
    }
};
