/**
 * Exports a single type that no value can have.
 */
export type Placeholder = never
