== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Duk: [e=smug]You may approach. Is that a spoon? @DukG
== LongTimeNoSee
Duk: [e=smile]The hoard was guarded. It has grown. Do not count yours. @DukL
== Settled
Duk: [e=neutral]My ancestors slept on gold. This cushion will serve. @DukS
== Tap1
Duk: [e=smug]The left horn is from my mother's side. @Duk1
== Tap2
Duk: [e=worried]The dragon looked at me. Through me. At a biscuit. Still. @Duk2
== Tap3
Duk: [e=neutral]Soup is beneath me. The spoon is not. @Duk3
== TapFriend
Duk: [e=shy]This one is for you. It is a loan. It is a very long loan. @DukF
== Wait1
Duk: [e=closed]A dragon waits a thousand years. I can do twenty minutes. @DukW
== Late
Duk: [e=neutral]Dragons hunt at this hour. I count spoons. @DukN
== Winter
Duk: [e=worried]My ancestors breathed fire. I have a hot-water bottle. @DukI
== Birthday
Duk: [e=smile]A gift. It is your own spoon. I have polished it. @DukB
== Inbox
Duk: [e=smug]You have letters. I have counted them as mine. Do hurry. @DukM
