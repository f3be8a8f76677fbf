import { useEffect, useState } from 'react'

const TURN_MS = 4000

/** One of the messages of a long wait after the other, round and round. */
export function useTurns<Message>(messages: readonly Message[]): Message {
  const [turn, setTurn] = useState(0)
  useEffect(() => {
    const timer = setInterval(() => setTurn((count) => count + 1), TURN_MS)
    return () => clearInterval(timer)
  }, [])
  return messages[turn % messages.length]!
}
