/** A button with what it says for the person */
export type Offer = {
  label: string
  detail?: string
  reply: string
  /**
   * Which of the other ways to take the last message it chooses, from 1 on, or that a plan treats the old clips the
   * other way
   */
  way?: number | 'old'
}
