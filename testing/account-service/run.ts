// `npm run account`: the account service for trying by hand, until it is ended.
import { startAccountService } from '../account-service.ts'

const port = 8790
const { origin, accounts } = await startAccountService({
  port,
  onMail: ({ email, code }) => console.log(code ? `Code for ${email}: ${code}` : `A new password for ${email}`),
})
console.log(`The account service runs at ${origin}. Sign in as one of these:`)
for (const { email, password, role } of accounts) console.log(`  ${email}  ${password}  (${role})`)
// Another service's sign-in must not be sent here, so the program gets a data folder of its own.
console.log(`Start the program on it with:
  HANXING_SERVICE_ORIGIN=${origin} HANXING_DATA_DIR=build/account-data npm start`)
