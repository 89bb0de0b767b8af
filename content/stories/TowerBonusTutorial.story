== Start
: Preset TutorialPreset
> NAVIGATE Conquest
> CHECK_CONQUEST_LEVEL levelIndex=0 JumpIfComplete=Climbed      // else there is no floor to go back to
-> Known
== Climbed
> TUT_ACTOR Wes
Wes: You can go back to floors you have won. People drop things when they lose. #press @ttb01
> CONTINUE_BY_BUTTON All
> WAIT_FOR_VIEWTYPE InvestigationConquestTowerView ContinueOnTimeout=4
Wes: Gold, dust, and now and then a suitcase. A few rounds a day are free. @ttb02
-> Known
== Known
> SAVE TowerBonusDone
