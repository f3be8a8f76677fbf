type Told = { parts: readonly { type: string; clips?: string[] }[] }

/**
 * The message with the plan that nobody has started yet, and that no other one has followed. Where clips were only taken out
 * or brought back since, it tells of others than there are.
 */
export function openPlanIn<Message extends Told>(messages: readonly Message[]) {
  const latest = messages.findLast(({ parts }) =>
    parts.some(({ type, clips }) => type === 'brief' || type === 'run' || clips),
  )
  return latest?.parts.some(({ type }) => type === 'brief') ? latest : undefined
}
