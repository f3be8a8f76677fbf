import './validation.ts'
import '../design-system/styles.css'

import { startPage } from './start-page.tsx'

void startPage()
