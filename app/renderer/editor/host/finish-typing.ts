/** Text that is being typed becomes an edit when its field loses the focus. */
export function finishTyping(): void {
  const field = document.activeElement
  if (!(field instanceof HTMLElement)) return
  if (field.isContentEditable || field.matches('input, textarea')) field.blur()
}
