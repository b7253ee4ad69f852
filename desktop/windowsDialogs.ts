import { basename, dirname } from 'node:path'
import type { SystemDesk } from './linuxDialogs.ts'
import { run, runDialog } from './programs.ts'
import type { Filter } from './shell.ts'

// Written from the manuals. PowerShell reads what stands behind -Command as a script, whatever it is, so the texts reach
// it through the environment. A dialog that the user closes ends with status 0.

export const windowsDesk: SystemDesk = {
  async pick({ what, title, message, filters }) {
    const texts = { title: title ?? message ?? '', filter: filterText(filters) }
    const folder = `$d = New-Object System.Windows.Forms.FolderBrowserDialog; $d.Description = $q.title
      if ($d.ShowDialog($owner) -eq 'OK') { $d.SelectedPath }`
    const file = `$d = New-Object System.Windows.Forms.OpenFileDialog; $d.Title = $q.title; $d.Filter = $q.filter
      if ($d.ShowDialog($owner) -eq 'OK') { $d.FileName }`
    return (await dialog(what === 'folder' ? folder : file, texts)) || null
  },

  async save({ title, path, filters }) {
    const place = path && dirname(path) !== '.' ? dirname(path) : ''
    const texts = { title: title ?? '', name: path ? basename(path) : '', place, filter: filterText(filters) }
    const lines = `$d = New-Object System.Windows.Forms.SaveFileDialog; $d.Title = $q.title; $d.Filter = $q.filter
      $d.FileName = $q.name; $d.InitialDirectory = $q.place
      if ($d.ShowDialog($owner) -eq 'OK') { $d.FileName }`
    return (await dialog(lines, texts)) || null
  },

  async ask({ kind, title, message, detail, buttons, defaultId, cancelId }) {
    const icon = { error: 'Error', warning: 'Warning', question: 'Question' }[kind]
    const text = detail ? `${message}\n\n${detail}` : message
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
      $f.Controls.Add($p); [void]$f.ShowDialog($owner); $f.Tag`
    const texts = { title: title ?? '', text, icon, buttons, defaultId, cancelId }
    return Number((await dialog(lines, texts)) || cancelId)
  },

  async openPath(path) {
    const { status } = await powershell(START, { target: path }, run)
    return status === 0 ? '' : 'no program on this machine opens it'
  },

  async openAddress(address) {
    const { status } = await powershell(START, { target: address }, run)
    if (status !== 0) throw new Error('no program on this machine opens it')
  },

  async reveal(path) {
    // The status of this program says nothing. It wants the quotes around the path alone, not around its whole argument.
    await run('explorer', [`/select,"${path.replaceAll('"', '')}"`], { verbatim: true })
  },
}

// Start-Process would take brackets in a name for a pattern.
const START = '[void][Diagnostics.Process]::Start($q.target)'

function filterText(filters: Filter[] = []): string {
  return filters
    .map(({ name, extensions }) => `${name}|${extensions.map((extension) => `*.${extension}`).join(';')}`)
    .join('|')
}

/**
 * The window that the user looks at belongs to the browser, and Windows brings nothing of another program in front of it.
 * So the dialogs belong to a form that stays in front and cannot be seen. For the keyboard it must share, for a moment, the
 * input of the window that has it. A company may forbid such calls, but not the dialog.
 */
const OWNER = `$owner = New-Object System.Windows.Forms.Form; $owner.Text = $q.title; $owner.ShowInTaskbar = $false
  $owner.FormBorderStyle = 'None'; $owner.Opacity = 0; $owner.StartPosition = 'CenterScreen'; $owner.TopMost = $true
  $owner.Width = 1; $owner.Height = 1; $owner.Show()
  try {
    $w = Add-Type -PassThru -Namespace Quillbeam -Name Front -MemberDefinition $q.calls
    $own = $w::GetCurrentThreadId()
    $front = $w::GetWindowThreadProcessId($w::GetForegroundWindow(), [IntPtr]::Zero)
    [void]$w::AttachThreadInput($own, $front, $true)
    [void]$w::SetForegroundWindow($owner.Handle)
    [void]$w::AttachThreadInput($own, $front, $false)
  } catch { }`

/** Quotes would not survive in the script. */
const CALLS = `[DllImport("kernel32.dll")] public static extern uint GetCurrentThreadId();
  [DllImport("user32.dll")] public static extern IntPtr GetForegroundWindow();
  [DllImport("user32.dll")] public static extern uint GetWindowThreadProcessId(IntPtr window, IntPtr process);
  [DllImport("user32.dll")] public static extern bool AttachThreadInput(uint own, uint other, bool attach);
  [DllImport("user32.dll")] public static extern bool SetForegroundWindow(IntPtr window);`

/** Answers what the user chose; nothing when the dialog was closed, by the user or by us. */
async function dialog(lines: string, texts: object): Promise<string> {
  const outcome = await powershell(`${OWNER}\n${lines}`, { ...texts, calls: CALLS }, runDialog)
  if (outcome.missing || outcome.status) throw new Error('dialog_unavailable', { cause: outcome.errors })
  return outcome.output
}

function powershell(lines: string, texts: object, start: typeof run | typeof runDialog) {
  const script = `$ErrorActionPreference = 'Stop'; [Console]::OutputEncoding = [Text.Encoding]::UTF8
    Add-Type -AssemblyName System.Windows.Forms, System.Drawing
    $q = $env:QUILLBEAM_DIALOG | ConvertFrom-Json
    ${lines}`
  const args = ['-NoProfile', '-STA', '-Command', script]
  return start('powershell', args, { env: { QUILLBEAM_DIALOG: JSON.stringify(texts) } })
}
