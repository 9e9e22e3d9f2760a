// The Korean Revised Version as a scripture text file: the verses of its source without its misprints.
import { numberRows } from './sample.ts'

const verse = /^\[\d+:\d+\](.*)$/gm

/** Such a verse is missing, or stands in the row of another one: "the same as the verse before". */
const empty = /^(?:|\(앞절과 동일\)|\(없음\)|상동|12절과 상동|8절과 같음)$/

const misprints = new Map(
  `
  그게 성하여>크게 성하여 | 외삼춘>외삼촌 | 어께>어깨 | 함꼐>함께 | 없은 수컷>없는 수컷 | 벡성>백성
  펴졌으면>퍼졌으면 | 희막>회막 | 번죄>번제 | 채웝>채웠 | 젓과>젖과 | 게수>계수 | 하셧>하셨 | 여브스>여부스
  아니야>아니냐 | 별였>벌였 | 뗘굽>떡굽 | 무리가 가로대>무리가 가로되 | 블렛셋>블레셋 | 앙털>양털 | 브레롯>브에롯
  르흡>르홉 | 향하어>향하여 | 압살롭>압살롬 | 무룻>무릇 | 드호봇>르호봇 | 언악>언약 | 반당>반장 | 얼왕>열왕
  시람>사람 | 바발론>바벨론 | 모드드개>모르드개 | 묵도함>목도함 | 푹풍>폭풍 | 광품>광풍 | 기초룰>기초를
  위리>우리 | 맹열>맹렬 | 삼켯>삼켰 | 통족>통촉 | 배와 보든>배와 모든 | 스갸랴>스가랴 | 나뉘 주>나눠 주
  유부라데>유브라데 | 부즈짖>부르짖 | 황페>황폐 | 본노>분노 | 넒이>넓이 | 백행목>백향목
  내리시되 이른>내리시되 이른 비를 너희에게 적당하게 주시리니 이른 | 죽엿>죽였 | 칭잔>칭찬 | 벙거>병거
  바래새>바리새 | 비유룰>비유를 | 께끗>깨끗 | 궁휼>긍휼 | 삼심>삼십 | 막일>만일 | 훙년>흉년 | 아버지깨>아버지께
  가운게>가운데 | 죄우>좌우 | 이브라함>아브라함 | 빌라멜>빌라델 | 무너졌도자>무너졌도다`
    .trim()
    .split(/\s*[|\n]\s*/)
    .map(misprint => misprint.split('>') as [string, string]),
)

export function koreanText(source: string): string {
  const verses = [...source.matchAll(verse)]
    .map(([, text = '']) => text.replace(/[[\]]/g, '').trim())
    .filter(text => !empty.test(text))
  const text = numberRows('nkrv', verses)
  return text.replace(new RegExp([...misprints.keys()].join('|'), 'g'), wrong => misprints.get(wrong)!)
}
