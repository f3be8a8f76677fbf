import replies from '../../content/replies.json' with { type: 'json' }

export const REPLIES = replies

/** A text with its values in their places; those that it doesn't name are never worked out. */
export const filled = (text: string, values: Record<string, unknown>): string =>
  text.replace(/\{(\w+)\}/g, (_, name: string) => String(values[name] ?? ''))
