/*
 * Shows dialogs and opens files and addresses by running a short PowerShell script for each call.
 * A method gathers its texts in an object, `powershell` puts a common head before the script and
 * hands the object over as JSON, and the script reads it as `$q`. What the script prints, or its
 * exit status, becomes the method's result. `reveal` starts explorer directly instead.
 */
import { basename, dirname } from 'node:path'
import type { SystemDesk } from './desk.ts'
import { run, runDialog } from './programs.ts'
import type { Filter } from './shell.ts'

// Written from the manuals. PowerShell reads what stands behind -Command as a script, whatever it is, so the texts reach
// it through the environment.

export const windowsDesk: SystemDesk = {
  async pick({ what, title, message, filters }) {
    const texts = { title: title ?? message ?? '', filter: filterText(filters) }
    const folder = `$d = New-Object System.Windows.Forms.FolderBrowserDialog; $d.Description = $q.title
      if ($d.ShowDialog() -eq 'OK') { $d.SelectedPath }`
    const file = `$d = New-Object System.Windows.Forms.OpenFileDialog; $d.Title = $q.title; $d.Filter = $q.filter
      if ($d.ShowDialog() -eq 'OK') { $d.FileName }`
    // A cancelled dialog prints nothing, and the empty output becomes null.
    return (await powershell(what === 'folder' ? folder : file, texts)).output || null
  },

  async save({ title, path, filters }) {
    // For a bare name such as "report.pdf" dirname gives ".", which is no folder to open the
    // dialog in, so the place stays empty.
    const place = path && dirname(path) !== '.' ? dirname(path) : ''
    const texts = { title: title ?? '', name: path ? basename(path) : '', place, filter: filterText(filters) }
    const lines = `$d = New-Object System.Windows.Forms.SaveFileDialog; $d.Title = $q.title; $d.Filter = $q.filter
      $d.FileName = $q.name; $d.InitialDirectory = $q.place
      if ($d.ShowDialog() -eq 'OK') { $d.FileName }`
    return (await powershell(lines, texts)).output || null
  },

  async ask({ kind, title, message, detail, buttons, defaultId, cancelId }) {
    const icon = { error: 'Error', warning: 'Warning', question: 'Question' }[kind]
    const text = detail ? `${message}\n\n${detail}` : message
    // The form's Tag carries the answer: it starts as cancelId, so closing the window counts as
    // cancelling, and a click replaces it with the button's own Tag. The handler can't use `$n`,
    // which has passed the last button by the time of a click. ShowDialog's own result is voided,
    // so that only the Tag is printed.
    const lines = `$f = New-Object System.Windows.Forms.Form; $f.Text = $q.title; $f.AutoSize = $true
      $f.AutoSizeMode = 'GrowAndShrink'; $f.FormBorderStyle = 'FixedDialog'; $f.StartPosition = 'CenterScreen'
      $f.MaximizeBox = $false; $f.MinimizeBox = $false; $f.TopMost = $true
      $p = New-Object System.Windows.Forms.FlowLayoutPanel; $p.AutoSize = $true; $p.Padding = 16
      $i = New-Object System.Windows.Forms.PictureBox; $i.SizeMode = 'AutoSize'
      $i.Image = [System.Drawing.SystemIcons]::($q.icon).ToBitmap(); $p.Controls.Add($i)
      $l = New-Object System.Windows.Forms.Label; $l.Text = $q.text; $l.AutoSize = $true; $l.MaximumSize = '480,0'
      $p.Controls.Add($l); $p.SetFlowBreak($l, $true); $f.Tag = $q.cancelId
      for ($n = 0; $n -lt $q.buttons.Count; $n++) {
        $b = New-Object System.Windows.Forms.Button; $b.Text = $q.buttons[$n]; $b.AutoSize = $true; $b.Tag = $n
        $b.Add_Click({ $f.Tag = $this.Tag; $f.Close() }); $p.Controls.Add($b)
        if ($n -eq $q.defaultId) { $f.AcceptButton = $b }
      }
      $f.Controls.Add($p); [void]$f.ShowDialog(); $f.Tag`
    const texts = { title: title ?? '', text, icon, buttons, defaultId, cancelId }
    const { status, output } = await powershell(lines, texts)
    // The first button prints "0", which as a non-empty string still counts as an answer.
    return status === 0 && output ? Number(output) : cancelId
  },

  async openPath(path) {
    const { status } = await powershell(START, { target: path }, run)
    return status === 0 ? '' : 'no program on this machine opens it'
  },

  async openAddress(address) {
    const { status } = await powershell(START, { target: address }, run)
    if (status !== 0) throw new Error('no program on this machine opens it')
  },

  // A Windows file name cannot contain a double quote, so removing them alters no real path.
  async reveal(path) {
    // The status of this program says nothing. It wants the quotes around the path alone, not around its whole argument.
    await run('explorer', [`/select,"${path.replaceAll('"', '')}"`], { verbatim: true })
  },
}

// Start-Process would take brackets in a name for a pattern.
const START = '[void][Diagnostics.Process]::Start($q.target)'

/**
 * A filter "Images" with png and jpg becomes "Images|*.png;*.jpg", and further filters follow
 * after another "|". Without filters the text is empty.
 */
function filterText(filters: Filter[] = []): string {
  return filters
    .map(({ name, extensions }) => `${name}|${extensions.map((extension) => `*.${extension}`).join(';')}`)
    .join('|')
}

function powershell(lines: string, texts: object, start: typeof runDialog = runDialog) {
  // Stop turns any error into a failing exit status, which openPath and openAddress rely on. The
  // UTF-8 output keeps accented letters in a chosen path intact, and -STA below gives the dialogs
  // the single-threaded apartment they need.
  const script = `$ErrorActionPreference = 'Stop'; [Console]::OutputEncoding = [Text.Encoding]::UTF8
    Add-Type -AssemblyName System.Windows.Forms, System.Drawing
    $q = $env:QUILLBEAM_DIALOG | ConvertFrom-Json
    ${lines}`
  const args = ['-NoProfile', '-STA', '-Command', script]
  return start('powershell', args, { env: { QUILLBEAM_DIALOG: JSON.stringify(texts) } })
}
