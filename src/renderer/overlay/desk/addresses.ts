const domainPattern = /^[a-z\d.-]+\.[a-z]{2,}$/i;

export function siteOf(address: string | null): string | null {
  return URL.parse(address ?? '')?.hostname.replace(/^www\./, '') || null;
}

/** Only a site that can be taken over by name: no numeric address, no single word. */
export function siteOfUrl(address: string | null): string | null {
  const site = siteOf(address);
  return site && domainPattern.test(site) ? site : null;
}

export function nameOf(path: string): string {
  return path.slice(path.lastIndexOf('/') + 1);
}
