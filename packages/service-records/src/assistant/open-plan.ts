type Told = { parts: readonly { type: string }[] }

/** The message with the plan that nobody has started yet, and that no other one has followed */
export function openPlanIn<Message extends Told>(messages: readonly Message[]) {
  const latest = messages.findLast(({ parts }) =>
    parts.some(({ type }) => type === 'brief' || type === 'run'),
  )
  return latest?.parts.some(({ type }) => type === 'brief') ? latest : undefined
}
