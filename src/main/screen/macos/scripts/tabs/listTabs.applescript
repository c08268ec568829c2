-- Prints the address of every tab, one a line, in window order. A browser that is not running is not started.
on run
	if application BROWSER is not running then return ""
	set addresses to ""
	tell application BROWSER
		repeat with eachWindow in windows
			-- Settings and download windows have no tabs to ask for.
			try
				repeat with tabAddress in (get URL of tabs of eachWindow)
					set addresses to addresses & (tabAddress as text) & linefeed
				end repeat
			end try
		end repeat
	end tell
	return addresses
end run
