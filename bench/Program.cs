Console.WriteLine("Nightlore");
