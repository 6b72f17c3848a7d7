import { Refusal } from "../Refusal";

const FREE_FAILURES = 4;
const LONGEST_WAIT_MS = 60_000;

/** Makes guessing passwords slow: after some failures in a row each further one costs a longer wait. */
export class SignInBrake {
  #failures = 0;
  #closedUntil = 0;

  async guard<T>(signIn: () => Promise<T>): Promise<T> {
    const wait = Math.ceil((this.#closedUntil - Date.now()) / 1000);
    if (wait > 0) {
      throw new Refusal(429, `Too many failed attempts. Please try again in ${wait} s.`);
    }
    try {
      const result = await signIn();
      this.#failures = 0;
      return result;
    } catch (error) {
      if (error instanceof Refusal) this.#countFailure();
      throw error;
    }
  }

  #countFailure() {
    this.#failures++;
    const doublings = this.#failures - FREE_FAILURES;
    if (doublings < 0) return;
    this.#closedUntil = Date.now() + Math.min(2 ** doublings * 1000, LONGEST_WAIT_MS);
  }
}
