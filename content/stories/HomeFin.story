== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Fin: [e=smile]Good evening. The fern says... it says good evening too. @FinG
== LongTimeNoSee
Fin: [e=smile]They asked where you were. Not in those words. The basil was worried. @FinL
== Settled
Fin: [e=neutral]North light. I'll tell them it's only for tonight. @FinS
== Tap1
Fin: [e=worried]She called you a weed. It's a term of... growth. @Fin1
== Tap2
Fin: [e=neutral]Everybody wants the window. I've made a list. The cactus wrote it. @Fin2
== Tap3
Fin: [e=smile]Could you lean a little? You're in somebody's evening. @Fin3
== TapFriend
Fin: [e=shy]I don't leave anything out for you. What they say, they mean. @FinF
== Wait1
Fin: [e=closed]Sh. They're counting leaves. It goes wrong if you ask. @FinW
== Late
Fin: [e=neutral]The night flowers are up. They ask who the day ones are. @FinN
== Winter
Fin: [e=worried]The fern says it isn't cold. It has my coat on. @FinI
== Birthday
Fin: [e=laugh]They all sing. You only hear rustling. It's lovely. @FinB
== Inbox
Fin: [e=smile]You have letters. The ivy read the outside. It's pleased for you. @FinM
