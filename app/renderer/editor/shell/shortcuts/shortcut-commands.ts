/**
 * Translates a key press into the name of an editor command, without running anything. The press
 * first has to pass checks on where the focus is, then one of two tables is chosen by whether Ctrl
 * or Meta is held, and Shift picks the entry within the binding. Undefined means that the key is
 * not the editor's, and the caller then leaves the event alone.
 */
export type EditorShortcutCommand =
  | 'undo'
  | 'redo'
  | 'save'
  | 'select-all'
  | 'copy'
  | 'cut'
  | 'paste'
  | 'vertical-canvas'
  | 'horizontal-canvas'
  | 'duplicate'
  | 'move-left'
  | 'zoom-in'
  | 'zoom-out'
  | 'play-pause'
  | 'split'
  | 'delete'
  | 'clear-selection'
  | 'previous-frame'
  | 'next-frame'

type Binding = [plain: EditorShortcutCommand | undefined, shifted?: EditorShortcutCommand]

/**
 * For keys on which Shift makes no difference. A binding written with one entry gives nothing when
 * Shift is held, as with plain S for splitting.
 */
const either = (command: EditorShortcutCommand): Binding => [command, command]

const WITH_MODIFIER = new Map<string, Binding>([
  ['z', ['undo', 'redo']],
  ['y', either('redo')],
  ['s', either('save')],
  ['a', either('select-all')],
  ['c', either('copy')],
  ['x', either('cut')],
  ['v', ['paste', 'vertical-canvas']],
  ['h', [undefined, 'horizontal-canvas']],
  ['d', either('duplicate')],
  ['home', either('move-left')],
  ['=', either('zoom-in')],
  ['+', either('zoom-in')],
  ['-', either('zoom-out')],
])

const WITHOUT_MODIFIER = new Map<string, Binding>([
  [' ', either('play-pause')],
  ['s', ['split']],
  ['delete', either('delete')],
  ['backspace', either('delete')],
  ['escape', either('clear-selection')],
  ['arrowleft', either('previous-frame')],
  ['arrowright', either('next-frame')],
])

/**
 * Inside these the keys belong to the element, with or without a modifier. Range inputs are left
 * out here, so that undo and the like still work from a slider.
 */
const KEEPS_ITS_KEYS = [
  'input:not([type="range"])',
  'textarea',
  'select',
  '[contenteditable]:not([contenteditable="false"])',
  ...['menu', 'dialog', 'alertdialog', 'listbox'].map((role) => `[role="${role}"]`),
].join()

/**
 * Popovers marked with data-popover do not count: while one is open, keys pressed with the focus
 * on the body still reach the editor.
 */
const OPEN_DIALOG = '[role="dialog"][data-open]:not([data-popover])'

export function shortcutCommandFor(event: KeyboardEvent): EditorShortcutCommand | undefined {
  const { target, key, shiftKey, altKey } = event
  if (!(target instanceof HTMLElement) || target.closest(KEEPS_ITS_KEYS)) return undefined
  // A button that becomes disabled drops the focus out of its dialog.
  if (target === document.body && document.querySelector(OPEN_DIALOG)) return undefined
  const hasModifier = event.ctrlKey || event.metaKey
  // A slider keeps the focus after a drag: it needs the plain keys, and no others.
  if (!hasModifier && (altKey || target.matches('input'))) return undefined
  const bindings = hasModifier ? WITH_MODIFIER : WITHOUT_MODIFIER
  // Shift turns "z" into "Z", so the key is lowered before the lookup: Ctrl+Shift+Z finds the
  // binding of "z" and takes entry 1, redo. An unknown key gives undefined.
  return bindings.get(key.toLowerCase())?.[shiftKey ? 1 : 0]
}
