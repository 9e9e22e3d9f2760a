// Texts of a film on a stage, and of the check whether a file can be played.
import type { MessageRows } from '../message-rows.ts'

export const videoMessages: MessageRows = {
  点击播放视频: ['點選播放影片', 'Click to play the video', '클릭하여 동영상 재생'],
  '无法播放此视频，请检查文件格式。': [
    '無法播放此影片，請檢查檔案格式。',
    'This video cannot be played. Check the file format.',
    '이 동영상을 재생할 수 없습니다. 파일 형식을 확인하세요.',
  ],
  '找不到媒体文件。': [
    '找不到媒體檔案，請重新匯入。',
    'The media file cannot be found. Import it again.',
    '미디어 파일을 찾을 수 없습니다. 다시 가져오세요.',
  ],
  '本机无法解码这个文件。': [
    '本機無法播放這個檔案，請轉成 MP4 後再匯入。',
    'This computer cannot play the file. Convert it to MP4 and import it again.',
    '이 컴퓨터에서 재생할 수 없는 파일입니다. MP4로 바꿔 다시 가져오세요.',
  ],
  '文件已不在媒体列表中。': [
    '檔案已不在媒體清單中。',
    'The file is no longer in the media list.',
    '파일이 미디어 목록에 더 이상 없습니다.',
  ],
}
