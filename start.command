#!/bin/sh
# Starts the program with a double click in the Finder.
cd "$(dirname "$0")" || exit
if ! command -v npm >/dev/null; then
  echo '请先从 nodejs.org 安装 Node.js 24，再打开这个文件。'
  echo '請先從 nodejs.org 安裝 Node.js 24，再開啟這個檔案。'
  echo 'Install Node.js 24 from nodejs.org first, then open this file again.'
  echo '먼저 nodejs.org에서 Node.js 24를 설치한 다음 이 파일을 다시 여세요.'
  exit 1
fi
exec npm start -- "$@"
