// All that the text of a story can do. ./run gallery StoryText plays it.
== Start
: Preset Rehearsal
> BGM Home FADE=2 FADEOUT=1
> TEXT STYLE=Title
> AUTOLINE 1.2 CONTINUE=true
Ten past midnight @np01
> AUTOLINE 0
> TEXT STYLE=default
Wes: The post came early. This letter is for tomorrow. @np02
Wes: We could read it now. Then we must be surprised again tomorrow. @np03
> VOICE @se_Reward
The envelope hums. It knows four notes. @np04
Emi: Mine is warm. I did not order anything warm. @np05
* Open it @np06
    Emi: Three crumbs, and an apology for the crumbs. @np07
* Hold it up to the lamp @np08
    Wes: “Dear reader, lower the lamp, please.” @np09
* Put it back until tomorrow @np10
    Wes: Sensible. It has stopped humming. @np11
> SFX Page
> IMG @PCWinterholt
Wes: This one is from the rowing club. They ask whether anyone has seen the lake since Tuesday, whether it looked well, and whether it had eaten. @np12
> IMG @PCWinterholt CLEAR
> APPENDLINE
Emi: [e=smile]I saw it at breakfast. @np13
Emi: <br>[e=laugh]It had the soup. @np14
> QUIZ BOX
How many legs has the table in the reading room? @np15
* Three @np16
* Four @np17
* Five, on Mondays @np18
* It sits @np19
Emi: The table says thank you for asking. @np20
> TEXT STYLE=Letter
> AUTOLINE 4 CONTINUE=true
Come in, it is late. @np21
> AUTOLINE 0
> TEXT STYLE=default
No name stands under it. The ink is still wet. @np22
