@echo off
rem Starts the program with a double click: PowerShell refuses "npm start" on most computers.
chcp 65001 >nul
pushd "%~dp0"
for %%n in (npm.cmd) do set "npm=%%~$PATH:n"
if not defined npm (
  echo 请先从 nodejs.org 安装 Node.js 24，再打开这个文件。
  echo 請先從 nodejs.org 安裝 Node.js 24，再開啟這個檔案。
  echo Install Node.js 24 from nodejs.org first, then open this file again.
  echo 먼저 nodejs.org에서 Node.js 24를 설치한 다음 이 파일을 다시 여세요.
  pause
) else (
  call npm start -- %*
  if errorlevel 1 pause
)
popd
