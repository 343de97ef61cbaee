@rem Gradle wrapper script for Windows
@if "%DEBUG%"=="" @echo off

set DIRNAME=%~dp0
if "%DIRNAME%"=="" set DIRNAME=.

set WRAPPER_JAR=%DIRNAME%gradle\wrapper\gradle-wrapper.jar
set GRADLE_VERSION=<%gradleVersion%>

set SCRATCH=%TEMP%\gradle-wrapper-%RANDOM%%RANDOM%

if not exist "%WRAPPER_JAR%" (
    echo Gradle wrapper not found. Generating...
    if not exist "%DIRNAME%gradle\wrapper" mkdir "%DIRNAME%gradle\wrapper"
    where gradle >nul 2>nul
    if errorlevel 1 (
        echo Error: Gradle is not installed.
        echo Please install Gradle and run this script again. It fetches Gradle %GRADLE_VERSION% by itself.
        exit /b 1
    )
    echo Using system Gradle to generate wrapper...
    mkdir "%SCRATCH%" || exit /b 1
    type nul > "%SCRATCH%\settings.gradle"
    pushd "%SCRATCH%"
    call gradle wrapper --quiet --no-daemon
    popd
    copy "%SCRATCH%\gradle\wrapper\gradle-wrapper.jar" "%WRAPPER_JAR%" >nul
    rmdir /s /q "%SCRATCH%"
)

if exist "%WRAPPER_JAR%" (
    java -classpath "%WRAPPER_JAR%" org.gradle.wrapper.GradleWrapperMain %*
) else (
    echo Error: Could not generate Gradle wrapper
    exit /b 1
)
