// `npm run account`: the account service for trying by hand, until it is ended.
import { startAccountService } from '../account-service.ts'
import { fillBackgrounds, fillFiles, fillSupport } from './samples.ts'

const port = 8790
const service = await startAccountService({
  port,
  onMail: ({ email, code }) => console.log(code ? `Code for ${email}: ${code}` : `A new password for ${email}`),
})
fillFiles(service)
fillSupport(service)
service.support.replyAfterMs = 8000
console.log(`The account service runs at ${service.origin}. Sign in as one of these:`)
for (const { email, password, role } of service.accounts) console.log(`  ${email}  ${password}  (${role})`)
// Another service's sign-in must not be sent here, so the program gets a data folder of its own.
console.log(`Start the program on it with:
  HANXING_SERVICE_ORIGIN=${service.origin} HANXING_DATA_DIR=build/account-data npm start`)
await fillBackgrounds(service)
console.log(`Moving backgrounds: ${service.backgrounds.catalog.map(({ title }) => title).join(', ')}`)
