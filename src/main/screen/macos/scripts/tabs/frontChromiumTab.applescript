-- Prints the address of the tab in front and, on the next line, its title.
on run
	tell application BROWSER
		-- The tab is not kept in a variable: Arc cannot resolve the reference that it hands out.
		return (URL of active tab of front window) & linefeed & (title of active tab of front window)
	end tell
end run
