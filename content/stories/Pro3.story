== Start
> BGM Home FADE=2 FADEOUT=1
> TEXT STYLE=Title
> AUTOLINE 1.5 CONTINUE=true
The Cloakroom @p3a
> AUTOLINE 3.5
> BACKGROUND corridor in 0.8
> TEXT STYLE=default
> UILAYER Lamps
> ACTOR @FSmonSuitOfArmour POS=Center
> SFX Creak
> WAIT 0.8
> CLEAR @FSmonSuitOfArmour 0.2
> ACTOR @FSmonSuitOfArmourCoats1 POS=Center
A suit of armour takes your coat, bows, and walks off in it. @p3b
> MOVE @FSmonSuitOfArmourCoats1 left-9 1.2
> SFX Step
> ACTOR Pip POS=Right EXPRESSION=surprised
Pip: I wasn't in the pantry! Nobody was! Your coat went left! @p3c
> ACTOR @FSmonSuitOfArmourCoats2 POS=left-9
> SFX Step
> CLEAR Pip 0.2
> MOVE @FSmonSuitOfArmourCoats2 Center 1.4
It comes past again, in two coats. @p3d
if $SAVE_Companion == "Lin"
    Lin (off): Mine. @p3p
else if $SAVE_Companion == "Qui"
    Qui (off): “A thief,” you say, but thieves don't bow, so I have written “a collector”. @p3q
else if $SAVE_Companion == "Cas"
    Cas (off): It left me mine. It didn't see anybody in it. @p3r
else
    Wes (off): Two coats. I'll count them when they come home. @p3s
> SFX Step
> MOVE @FSmonSuitOfArmourCoats2 right9 1.2
> ACTOR Pip POS=Right EXPRESSION=smug
Pip: [e=smug]If anyone asks about dumplings, I've been on this windowsill since Tuesday. @p3e
> CLEAR Pip 0.2
> ACTOR @FSmonSuitOfArmourCoats3 POS=right9
> SFX Step
> MOVE @FSmonSuitOfArmourCoats3 Center 1.4
The third time it is three coats, and its arms no longer bend. @p3f
* Stand in its way @p3g
    It bows to you. Then it walks on, and takes you along. @p3h
* Hold out your arms, like a coat stand @p3i
    > OBJECT ClosedUmbrella POSITION=-3.6,-6.4,0 LOCAL_SCALE=2,2,1 FADE_IN=0.3
    It hangs an umbrella on you. @p3j
> BGM SixtyBuckets FADE=0.5 FADEOUT=0.5
> OBJECT ClosedUmbrella FADE_OUT=0.3
> CAMERA Zoom=130% TARGET_OFFSET=0,0.5 Dutch=4 TIME=0.4
> SFX Creak
> SCREEN SHAKE Big TIME=0.5
You get hold of one sleeve. It has hold of the other. @p3k
> SFX Strike
> CAMERA Dutch=-4 TIME=0.3
> SFX Strike
> SCREEN SHAKE Big TIME=0.6
> CAMERA Zoom=100% TARGET_OFFSET=0,0 Dutch=0 TIME=0.4
> CLEAR @FSmonSuitOfArmourCoats3 0
> ACTOR @FSmonSuitOfArmourOneArm POS=Center
The coat comes off. So does the arm. @p3l
> BGM Home FADE=2 FADEOUT=1
> CLEAR @FSmonSuitOfArmourOneArm 0.2
> ACTOR @FSmonSuitOfArmour POS=Center
You give the arm back. Embarrassed, it hangs up all the coats. Yours gets hook 412. @p3m
> MOVE @FSmonSuitOfArmour left-9 2
> ACTOR Pip POS=Right EXPRESSION=neutral
Pip: [e=neutral]It never takes mine. Not that I'd want it to. @p3n
> BGM Home STOP FADE=1
> WAIT 1
Pip: [e=sad]It only takes coats from people who stay. @p3o
