// Microsoft PowerPoint on Windows, driven by PowerShell scripts. Files, pages and actions reach a script as
// variables of its environment, so no name can become part of it.
import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import type { SlideShowAction } from '../../../common/bridge-api.ts'

/** PowerPoint's own numbers for PDF and PPTX. */
export type SaveFormat = 32 | 24

/** Opens the file as `$deck`: read-only, without a window, and with its macros off whatever the user has set. */
const openDeck = `
$app = New-Object -ComObject PowerPoint.Application
$security = $app.AutomationSecurity
try {
  $app.AutomationSecurity = 3
  $deck = $app.Presentations.Open($env:HANXING_PPT_FILE, -1, 0, 0)
} finally {
  $app.AutomationSecurity = $security
}
`

const saveDeck = `${openDeck}
try {
  $deck.SaveAs($env:HANXING_PPT_OUTPUT, [int]$env:HANXING_PPT_FORMAT)
} finally {
  $deck.Close()
}
`

// Of a file in a folder that OneDrive keeps, PowerPoint tells the web address in place of the path.
// Behind the last slide it shows a black end, which is no slide, or ends the show by itself.
const showFunctions = `
function Test-Deck($deck, $name) {
  $isOnline = $deck.FullName -like 'http*' -and $deck.Name -eq [IO.Path]::GetFileName($name)
  $deck.FullName -eq $name -or $isOnline
}
function Find-Show($name) {
  foreach ($window in $app.SlideShowWindows) {
    if (Test-Deck $window.Presentation $name) { return $window }
  }
}
function Open-Page($window, $deck) {
  $page = [int]$env:HANXING_PPT_PAGE
  if ($page -gt $deck.Slides.Count) { throw 'There is no such page' }
  if (-not $window) {
    # The presenter view would cover the console. PowerPoint 2007 has none, and fails where it is set.
    if ($deck.SlideShowSettings.ShowPresenterView) { $deck.SlideShowSettings.ShowPresenterView = 0 }
    $window = $deck.SlideShowSettings.Run()
  }
  $window.View.GotoSlide($page)
}
function Get-Slide($name) {
  $window = Find-Show $name
  if (-not $window) { return 0 }
  if ($window.View.State -eq 5) { return $window.Presentation.Slides.Count }
  return $window.View.Slide.SlideIndex
}
`

const startShow = `${showFunctions}${openDeck}
Open-Page (Find-Show $deck.FullName) $deck
Get-Slide $deck.FullName
`

// PowerPoint runs only once: asked for a new application, it gives the one that runs.
const steerRunningShow = `${showFunctions}
$app = New-Object -ComObject PowerPoint.Application
$window = Find-Show $env:HANXING_PPT_FILE
if ($env:HANXING_PPT_ACTION -eq 'stop') {
  if ($window) { $window.View.Exit() }
  # Each start has opened the file where nobody sees it, and as long as it is open nobody can replace it.
  try {
    for ($number = $app.Presentations.Count; $number -gt 0; $number--) {
      $deck = $app.Presentations.Item($number)
      if ($deck.Windows.Count -eq 0 -and (Test-Deck $deck $env:HANXING_PPT_FILE)) { $deck.Close() }
    }
  } catch {}
  0
  exit
}
if (-not $window) { throw 'The show does not run' }
switch ($env:HANXING_PPT_ACTION) {
  'next' { $window.View.Next() }
  'previous' { $window.View.Previous() }
  'goto' { Open-Page $window $window.Presentation }
}
Get-Slide $env:HANXING_PPT_FILE
`

const run = promisify(execFile)

/** Gives the number that the script prints; none is no number. The program starts before anything is waited for. */
async function powerPoint(script: string, values: Record<string, string>, timeoutMs: number): Promise<number> {
  const encoded = Buffer.from(`$ErrorActionPreference = 'Stop'\n${script}`, 'utf16le').toString('base64')
  const { stdout } = await run('powershell.exe', ['-NoProfile', '-NonInteractive', '-EncodedCommand', encoded], {
    env: { ...process.env, ...values },
    timeout: timeoutMs,
    windowsHide: true,
  })
  return Number(stdout.trim() || Number.NaN)
}

export async function savePresentation(
  file: string,
  output: string,
  format: SaveFormat,
  timeoutMs: number,
): Promise<void> {
  const values = { HANXING_PPT_FILE: file, HANXING_PPT_OUTPUT: output, HANXING_PPT_FORMAT: String(format) }
  await powerPoint(saveDeck, values, timeoutMs)
}

const showActions: readonly SlideShowAction[] = ['start', 'next', 'previous', 'goto', 'stop']

export const isShowAction = (action: unknown): action is SlideShowAction => showActions.some(known => known === action)

export function steerShow(file: string, action: SlideShowAction, page: number, timeoutMs: number): Promise<number> {
  const values = { HANXING_PPT_FILE: file, HANXING_PPT_PAGE: String(page), HANXING_PPT_ACTION: action }
  return powerPoint(action === 'start' ? startShow : steerRunningShow, values, timeoutMs)
}
