== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Ger: [e=smug]The door? I'm told there is one. @GerG
== LongTimeNoSee
Ger: [e=smile]I saw you coming. From the weathercock, if anybody asks: no. @GerL
== Settled
Ger: [e=neutral]Nice beams. I mean the room. I mean the beams. @GerS
== Tap1
Ger: [e=smug]I wasn't on the lamp. It was like that. @Ger1
== Tap2
Ger: [e=smile]A staircase is a tower that gave up. @Ger2
== Tap3
Ger: [e=neutral]Could you pass me down a bun? Up. Pass it up. @Ger3
== TapFriend
Ger: [e=shy]There's a spot on the roof for two. I don't show it to people. @GerF
== Wait1
Ger: [e=closed]That curtain rail. Would it hold me? @GerW
== Late
Ger: [e=smug]I came down the chimney. It was that or knocking. @GerN
== Winter
Ger: [e=laugh]The roof's iced. It's faster now. In one direction. @GerI
== Birthday
Ger: [e=smile]Your present's on the roof. I'd go before the gulls. @GerB
== Inbox
Ger: [e=smug]Your letters came in by the door. I expected more of them. @GerM
