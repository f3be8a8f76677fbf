import { config } from 'zod'

// Imported before the first schema: the page's security policy refuses generated code.
config({ jitless: true })
