import { z } from 'zod/mini'

// The page's security policy forbids generated code; this comes before the first schema is made.
z.config({ jitless: true })
