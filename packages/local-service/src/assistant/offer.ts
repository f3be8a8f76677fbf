/** A button with what it says for the person */
export type Offer = { label: string; detail?: string; reply: string }
