// Texts of the cloud file library and of the cloud copies of documents.
import type { MessageRows } from '../message-rows.ts'

/**
 * Translates the actions of the cloud library and the failures of moving files and backgrounds.
 * `failureMessage` strips what the bridge puts before a failure, so "Error invoking remote method
 * 'x': Error: 云端空间已满。" is looked up as `云端空间已满。` and reads "Your cloud space is full." in English.
 * These rows have no placeholders, so a failure has to carry exactly the text of a key. If it has
 * no row, `interfaceErrorMessage` shows the general fallback to English and Korean readers, but
 * the simplified text itself to readers of traditional Chinese. Changing a failure's words where
 * it is thrown therefore means changing its key here.
 */
export const cloudFileMessages: MessageRows = {
  // Host: files
  上传文件: ['上傳檔案', 'Upload files', '파일 업로드'],
  可用素材: ['可用素材', 'Supported media', '사용 가능한 자료'],
  下载到本机: ['下載到本機', 'Download', '이 컴퓨터로 다운로드'],
  '已有文件正在传输，请稍候。': [
    '已有檔案正在傳輸，請稍候。',
    'Another file is being transferred. Please wait.',
    '다른 파일을 전송하는 중입니다. 잠시 기다리세요.',
  ],
  '无效的资料库操作。': ['無效的資料庫操作。', 'Invalid file library operation.', '잘못된 파일 보관함 작업입니다.'],
  '找不到此云端文件，请刷新后重试。': [
    '找不到此雲端檔案，請重新整理後再試。',
    'This cloud file no longer exists. Open the library again.',
    '이 클라우드 파일을 찾을 수 없습니다. 새로 고친 후 다시 시도하세요.',
  ],
  '资料库繁忙，请稍后重试。': [
    '資料庫忙碌，請稍後重試。',
    'The file library is busy. Try again later.',
    '파일 보관함이 사용 중입니다. 잠시 후 다시 시도하세요.',
  ],
  '云端文件大小发生变化，请刷新后重试。': [
    '雲端檔案大小已變更，請重新整理後再試。',
    'The size of the cloud file has changed. Open the library again.',
    '클라우드 파일의 크기가 바뀌었습니다. 새로 고친 후 다시 시도하세요.',
  ],
  '文件大小不匹配。': ['檔案大小不符。', 'The file size does not match.', '파일 크기가 일치하지 않습니다.'],
  '文件传输未完成。': ['檔案傳輸未完成。', 'The file transfer was not completed.', '파일 전송이 완료되지 않았습니다.'],
  '无法定位已下载的文件。': [
    '無法定位已下載的檔案。',
    'The downloaded file cannot be found.',
    '다운로드한 파일을 찾을 수 없습니다.',
  ],
  '请选择普通文件。': ['請選擇一般檔案。', 'Choose an ordinary file.', '일반 파일을 선택하세요.'],
  '云端空间已满。': ['雲端空間已滿。', 'Your cloud space is full.', '클라우드 공간이 가득 찼습니다.'],

  // Host: moving backgrounds
  '动态背景编号无效。': ['動態背景編號無效。', 'Invalid background number.', '잘못된 동영상 배경 번호입니다.'],
  '找不到此动态背景，请刷新后重试。': [
    '找不到此動態背景，請重新整理後再試。',
    'This moving background no longer exists. Refresh and try again.',
    '이 동영상 배경을 찾을 수 없습니다. 새로 고친 후 다시 시도하세요.',
  ],
  '已有背景正在下载，请稍后重试。': [
    '已有背景正在下載，請稍後重試。',
    'Other backgrounds are being downloaded. Try again later.',
    '다른 배경을 다운로드하는 중입니다. 잠시 후 다시 시도하세요.',
  ],
  '无法读取动态背景，请检查网络后重试。': [
    '無法讀取動態背景，請檢查網路後重試。',
    'The moving background cannot be loaded. Check your connection and try again.',
    '동영상 배경을 불러올 수 없습니다. 네트워크를 확인한 후 다시 시도하세요.',
  ],
  '动态背景文件大小不符。': [
    '動態背景檔案大小不符。',
    'The size of the moving background does not match.',
    '동영상 배경의 파일 크기가 일치하지 않습니다.',
  ],
  '动态背景校验失败，请重新下载。': [
    '動態背景校驗失敗，請重新下載。',
    'The moving background arrived damaged. Download it again.',
    '동영상 배경 검증에 실패했습니다. 다시 다운로드하세요.',
  ],
  '下载动态背景失败，请检查网络后重试。': [
    '下載動態背景失敗，請檢查網路後重試。',
    'The moving background could not be downloaded. Check your connection and try again.',
    '동영상 배경을 다운로드하지 못했습니다. 네트워크를 확인한 후 다시 시도하세요.',
  ],
}
