import { join } from "node:path";
import type { Context } from "hono";
import type { UserEmail } from "../../src/services/records/userProfile";
import type { OpenRoutes } from "../answerRequests";
import { addFirstBook } from "../firstBook/addFirstBook";
import { jsonBody, textOf } from "../jsonBody";
import { Refusal } from "../Refusal";
import type { Author } from "../store/Author";
import { inTurn } from "../store/inTurn";
import type { Store } from "../store/Store";
import { shownPath } from "../store/shownPath";
import { hashPassword, isPassword, type PasswordHash } from "./passwords";
import { profileOf } from "./profile";
import { SignInBrake } from "./SignInBrake";

/** What can be asked without being signed in. */
export function signInRoutes(store: Store) {
  const brake = new SignInBrake();

  const signIn = async (email: UserEmail, password: string): Promise<Author> => {
    if (store.isNew) return createAccount(store, email, password);
    const author = store.authorWithEmail(email);
    if (!author) {
      // Nobody is given a second account for a slip of the finger, and with it an empty shelf.
      const others = `The folders in ${shownPath(store.folder)} are named after those that exist.`;
      throw new Refusal(401, `There is no account for ${email} on this computer. ${others}`);
    }
    const known = await author.read<PasswordHash>("password");
    if (!known) {
      await renewPassword(store, author, password);
    } else if (!(await isPassword(password, known))) {
      throw new Refusal(401, `This is not your password. ${howToSetAnother(author)}`);
    }
    return author;
  };

  return {
    "POST /api/user/login-local": async ({ context }) => {
      const { email: address, password } = await jsonBody(context);
      const email = textOf(address);
      if (!isEmail(email) || typeof password !== "string" || !password) {
        throw new Refusal(400, "Please give your e-mail and your password.");
      }
      // One after the other: else guesses made at once would escape the brake.
      const author = await inTurn("sign-in", () => brake.guard(() => signIn(email, password)));
      await store.keepEmail(author, email);
      const token = await store.sessions.begin(author.id);
      return { ...(await profileOf(author)), token };
    },
    "POST /api/user/logout": async ({ context }) => {
      await store.sessions.end(tokenOf(context));
      return { ended: true };
    },
  } satisfies Partial<OpenRoutes>;
}

/** Of the session in which the page asks; empty for none. */
export const tokenOf = ({ req }: Context): string =>
  req.header("Authorization")?.match(/^Bearer (.+)$/)?.[1] ?? "";

const isEmail = (text: string): text is UserEmail => /^[^\s@]+@\S+$/.test(text);

const createAccount = (store: Store, email: UserEmail, password: string) =>
  store.addAuthor({ email }, async (author) => {
    const hash = await hashPassword(password);
    await author.update("password", () => hash);
    await addFirstBook(author);
  });

/** Whoever can remove the old password from the author's folder can read the books there anyway. */
async function renewPassword(store: Store, author: Author, password: string) {
  const hash = await hashPassword(password);
  await store.sessions.endAllOf(author.id);
  await author.update("password", () => hash);
}

const howToSetAnother = (author: Author) =>
  `To set a new one, delete the file ${shownPath(join(author.folder, "password.json"))}, then sign in with the new one.`;
