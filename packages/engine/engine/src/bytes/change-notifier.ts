/** Collects who changed and tells each of them once, in a task of its own. */
export const createChangeNotifier = <Changed>(
  notify: (changed: Changed) => void,
): ((changed: Changed) => void) => {
  const waiting = new Set<Changed>()
  let channel: MessageChannel | undefined

  const deliver = (): void => {
    const changed = [...waiting]
    waiting.clear()
    for (const one of changed) notify(one)
  }

  return (changed) => {
    if (!channel) {
      channel = new MessageChannel()
      channel.port1.addEventListener('message', deliver)
      channel.port1.start()
    }
    if (waiting.size === 0) channel.port2.postMessage(undefined)
    waiting.add(changed)
  }
}
