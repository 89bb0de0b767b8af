== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Qui: [e=smug]“Good evening,” you said, removing your coat like a guilty heir. Go on. @QuiG
== LongTimeNoSee
Qui: [e=smile]I had to send you on a voyage. You came back with a scar. @QuiL
== Settled
Qui: [e=neutral]Chapter nine needs a room. This one has better curtains than mine. @QuiS
== Tap1
Qui: [e=smug]You said “nothing”. I have it down as “nothing, for now”. @Qui1
== Tap2
Qui: [e=worried]No, you may not read it. You'd start behaving. @Qui2
== Tap3
Qui: [e=neutral]Everybody here has a secret. Duke's is spoons. That's not a secret. @Qui3
== TapFriend
Qui: [e=shy]I tried to write you worse than you are. It didn't sound true. @QuiF
== Wait1
Qui: [e=closed]A long silence followed. It's a good one. I'm keeping it. @QuiW
== Late
Qui: [e=smug]“It is late,” you said, though nobody had asked. Go on. @QuiN
== Winter
Qui: [e=neutral]Snow fell. I had written rain. I've corrected the weather. @QuiI
== Birthday
Qui: [e=smile]Chapter one: you are born. I'm told it went well. @QuiB
== Inbox
Qui: [e=smug]You have letters. I've already written down the face you'll make. @QuiM
