== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Roy: [e=neutral]Good evening. Too late for a duel. You're safe. @RoyG
== LongTimeNoSee
Roy: [e=smile]I fenced the hat stand. It has improved. You have not practised. @RoyL
== Settled
Roy: [e=neutral]Room to lunge. Somewhere to put a coat. Complete. @RoyS
== Tap1
Roy: [e=smug]First one folds. Then one fights. @Roy1
== Tap2
Roy: [e=worried]Nedrick is unbeaten. He has never arrived. @Roy2
== Tap3
Roy: [e=neutral]Otho says it's the arm. I say it's the metal. It's the arm. @Roy3
== TapFriend
Roy: [e=shy]Breakfast tomorrow, FirstName. No swords. Simply breakfast. @RoyF
== Wait1
Roy: [e=closed]I am at rest. Observe the shoulders. @RoyW
== Late
Roy: [e=neutral]The duel is at dawn. I've folded my coat already. @RoyN
== Winter
Roy: [e=smug]I fought a snowman. He never gave ground. @RoyI
== Birthday
Roy: [e=smile]Today you win. I have arranged it. Salute. @RoyB
== Inbox
Roy: [e=neutral]You have letters. If one is a challenge, accept. After breakfast. @RoyM
