// Every host is followed by its slash, so that "zoom.us.example.com" and "zoom.us@example.com" are no calls.
const subdomains = String.raw`(?:[a-z\d-]+\.)*`;
const meetRoom = String.raw`meet\.google\.com/[a-z]{3}-[a-z]{4}-[a-z]{3}(?![a-z\d-])`;
const zoomMeeting = String.raw`${subdomains}zoom\.us/(?:j|wc|s)/`;
const teams = String.raw`teams\.(?:microsoft|live)\.com/`;
const whereby = String.raw`${subdomains}whereby\.com/`;
const around = String.raw`app\.around\.co/`;
const webex = String.raw`${subdomains}webex\.com/`;

/** A backslash ends a link too: some fields are searched in their JSON form. */
const restOfLink = String.raw`[^\s"'<>\\]+`;

/** Zoom's client calls itself "zoom.us" on a Mac, and "Zoom Meetings" or "Zoom Workplace" on Windows. */
export const callAppPattern =
  /^(?:zoom(?:\.us| meetings| workplace)?|facetime|microsoft teams|teams|webex|cisco webex meetings|slack huddle|around|whereby|discord|google meet)$/i;

export const browserPattern = /^(?:google chrome|arc|brave browser|microsoft edge|vivaldi|opera|chromium|safari)$/i;

const callPages = [meetRoom, zoomMeeting, `${teams}.*(?:meet|call)`, whereby, around, `${webex}(?:meet|join|wbxmjs)`];

export const callUrlPattern = new RegExp(`^https?://(?:${callPages.join('|')})`, 'i');

export const callTitlePattern = /^meet\s[-–]\s|\bzoom meeting\b|microsoft teams.*\b(?:meeting|call)\b/i;

export const callLinkPattern = new RegExp(
  `https?://(?:${meetRoom}|(?:${[zoomMeeting, teams, whereby, webex].join('|')})${restOfLink})`,
  'i',
);
