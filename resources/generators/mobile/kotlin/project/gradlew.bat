@rem Runs Gradle, and downloads the right version first if necessary
@if "%DEBUG%"=="" @echo off

set DIRNAME=%~dp0
if "%DIRNAME%"=="" set DIRNAME=.

set WRAPPER_JAR=%DIRNAME%gradle\wrapper\gradle-wrapper.jar
set GRADLE_VERSION=<%gradleVersion%>

set SCRATCH=%TEMP%\gradle-wrapper-%RANDOM%%RANDOM%

if not exist "%WRAPPER_JAR%" (
    echo Creating the Gradle wrapper...
    if not exist "%DIRNAME%gradle\wrapper" mkdir "%DIRNAME%gradle\wrapper"
    where gradle >nul 2>nul
    if errorlevel 1 (
        echo Error: Gradle is not installed.
        echo Install Gradle and run this script again. It will download Gradle %GRADLE_VERSION%.
        exit /b 1
    )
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
    echo Error: Could not create the Gradle wrapper
    exit /b 1
)
