== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Bas: [e=smile]Sit. Eat. Then tell me how it was. @BasG
== LongTimeNoSee
Bas: [e=smile]I laid your place every night. Habit. The soup missed you. @BasL
== Settled
Bas: [e=neutral]A room with a table. That's a kitchen that hasn't been told. @BasS
== Tap1
Bas: [e=neutral]Nobody argues with a full mouth. I've built a career on it. @Bas1
== Tap2
Bas: [e=worried]Linden's soup has a queue. I've been in it. Twice. For research. @Bas2
== Tap3
Bas: [e=smile]You look like second helpings. @Bas3
== TapFriend
Bas: [e=shy]I cook for four hundred. I taste it thinking of about six. @BasF
== Wait1
Bas: [e=neutral]Stir, or talk. Standing about makes lumps. @BasW
== Late
Bas: [e=neutral]The kitchen's shut. Second shelf. Don't tell them. @BasN
== Winter
Bas: [e=neutral]Snow means stew. That isn't a rule. It's a fact. @BasI
== Birthday
Bas: [e=laugh]Sit. There is cake. You eat first today. @BasB
== Inbox
Bas: [e=smile]You have letters. Soup first. Paper doesn't get cold. @BasM
