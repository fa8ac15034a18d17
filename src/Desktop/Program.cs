Console.WriteLine("Velmoor");
