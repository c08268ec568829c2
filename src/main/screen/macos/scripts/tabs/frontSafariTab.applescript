-- Prints the address of the tab in front and, on the next line, its title.
on run
	tell application BROWSER
		set frontTab to current tab of front window
		return (URL of frontTab) & linefeed & (name of frontTab)
	end tell
end run
