/** Those who want to hear of something, each of them once. */
export class Listeners<News = void> {
  readonly #all = new Set<(news: News) => void>();

  /** Gives back the function that ends it. */
  readonly add = (listener: (news: News) => void): (() => void) => {
    this.#all.add(listener);
    return () => void this.#all.delete(listener);
  };

  tell(news: News): void {
    for (const listener of this.#all) listener(news);
  }
}
