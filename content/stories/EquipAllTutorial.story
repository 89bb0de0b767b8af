== Start
: Preset TutorialPreset
> NAVIGATE Training
> TUT_ACTOR Wes
Wes: You can choose things one at a time. This chooses for you. It has good taste, and no patience. #press @tq02
> CONTINUE_BY_BUTTON EquipBest interactable=true
> VISIBLE false
> INTERACTABLE false
> WAIT 0.5
> WAIT_FOR_VIEWTYPE TrainingView
> VISIBLE true
> INTERACTABLE true
Wes: There. Warm, dry, and nothing borrowed. @tq03
> SAVE_TRAINING EquipAlldDone
