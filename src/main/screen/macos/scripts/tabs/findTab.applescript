-- Goes in front of the scripts that act on a tab: {window number, tab number} of the first tab at an address, or {}.
on findTab(wantedAddress)
	tell application BROWSER
		repeat with windowNumber from 1 to (count of windows)
			-- Settings and download windows have no tabs to ask for.
			try
				set addresses to (get URL of tabs of window windowNumber)
				repeat with tabNumber from 1 to (count of addresses)
					considering case
						if (item tabNumber of addresses) is wantedAddress then return {windowNumber, tabNumber}
					end considering
				end repeat
			end try
		end repeat
	end tell
	return {}
end findTab
